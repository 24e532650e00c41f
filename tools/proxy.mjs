const target = `http://localhost:${process.env.PORT ?? 8080}`;
const services = [
  '/settings.json',
  '/tesmar/api',
  '/tesmar/imgs',
  '/image',
  '/telephony',
  '/dorvik_cloud_image',
  '/dorvik',
  '/messenger',
  '/py',
  '/mail',
  '/outbox',
  '/files/',
  '/help/',
];

/** The links in the app's messages lead to /tesmar/, but the development server has the app at the root. */
const linked = {
  context: ['/tesmar/'],
  target: `http://localhost:${process.env.DEV_PORT ?? 4200}`,
  pathRewrite: { '^/tesmar': '' },
};

export default [...services.map(context => ({ context: [context], target })), linked];
