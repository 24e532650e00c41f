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

export default services.map(context => ({ context: [context], target }));
