import type { ItemRow } from '../../src/session/rows';

/** The range of a wholesaler for groceries and household goods: ten categories, with each product in three sizes. */
const shelves: [GRP: string, CTG: string, HSN: string, tax: number, products: string][] = [
  [
    'FOOD',
    'STAPLES',
    '1006',
    5,
    'Basmati Rice,Toor Dal,Wheat Flour,Chana Dal,Semolina,Poha,Rajma,Moong Dal,Gram Flour,Urad Dal',
  ],
  [
    'FOOD',
    'OILS',
    '1512',
    5,
    'Sunflower Oil,Mustard Oil,Groundnut Oil,Sesame Oil,Coconut Oil,Olive Oil,Rice Bran Oil,Soya Oil,Cow Ghee,Vanaspati',
  ],
  [
    'FOOD',
    'SPICES',
    '0910',
    5,
    'Cumin,Turmeric,Red Chilli,Coriander,Black Pepper,Cardamom,Cloves,Rock Salt,Garam Masala,Mustard Seed',
  ],
  [
    'FOOD',
    'DRINKS',
    '0902',
    5,
    'Green Tea,Assam Tea,Filter Coffee,Instant Coffee,Mango Squash,Rose Syrup,Lemon Cordial,Malt Drink,Masala Chai,Coconut Water',
  ],
  [
    'FOOD',
    'SNACKS',
    '2106',
    12,
    'Aloo Bhujia,Moong Snack,Banana Chips,Roasted Chana,Khakhra,Cashew,Almond,Raisins,Salted Peanut,Murukku',
  ],
  [
    'FOOD',
    'SPREADS',
    '2008',
    12,
    'Mango Pickle,Lime Pickle,Peanut Butter,Honey,Mixed Jam,Tomato Ketchup,Garlic Chutney,Mint Chutney,Tamarind Paste,Jaggery',
  ],
  [
    'HOME',
    'LAUNDRY',
    '3402',
    18,
    'Washing Powder,Liquid Detergent,Washing Bar,Fabric Softener,Stain Remover,Starch,Bleach,Wool Wash,Blue,Washing Soda',
  ],
  [
    'HOME',
    'CLEANING',
    '3808',
    18,
    'Floor Cleaner,Glass Cleaner,Dish Bar,Dish Gel,Toilet Cleaner,Phenyl,Scouring Powder,Drain Opener,Air Freshener,Surface Spray',
  ],
  [
    'HOME',
    'CARE',
    '3401',
    18,
    'Bath Soap,Hand Wash,Shampoo,Hair Oil,Toothpaste,Face Wash,Talcum Powder,Shaving Cream,Body Lotion,Hand Cream',
  ],
  [
    'HOME',
    'PAPER',
    '4818',
    12,
    'Tissue Roll,Kitchen Towel,Paper Napkin,Facial Tissue,Paper Plate,Paper Cup,Baking Paper,Notebook,Envelope,Carry Bag',
  ],
];

const sizes = [
  { name: 'Small', times: 1 },
  { name: 'Medium', times: 2.4 },
  { name: 'Large', times: 4.5 },
];

export const demoItems = (): ItemRow[] =>
  shelves.flatMap(([GRP, CTG, HSNTRSNO, tax, products], shelf) =>
    products.split(',').flatMap((product, place) =>
      sizes.map(({ name, times }, size): ItemRow => {
        const number = 501 + (shelf * 10 + place) * sizes.length + size;
        const rate = (40 + ((shelf * 37 + place * 23) % 160)) * times;
        return {
          CODE: String(number),
          NAME: `${product} ${name}`,
          ALTCODE: `A${number}`,
          CCODE: `C${number}`,
          BARCODE: String(8_900_000_000_000 + number),
          MRP: (rate * 1.2).toFixed(2),
          RATE: rate.toFixed(2),
          UNIT: size === 2 ? 'BOX' : 'PCS',
          CGST: String(tax / 2),
          SGST: String(tax / 2),
          IGST: String(tax),
          CTG,
          GRP,
          HSNTRSNO,
          TYPE1: 'F',
          RATELIST: 'RETAIL',
          CURSTK: '400',
          CURSL: '20',
        };
      }),
    ),
  );
