/** Made-up video games. Their covers lie under `demo/pictures/posters`. */
export const GAMES = [
  { id: '301', title: 'Tiny Caravans', year: '2023', posterPath: '/301.webp' },
  { id: '302', title: 'Moss & Machine', year: '2021', posterPath: '/302.webp' },
  { id: '303', title: 'Pearl Divers', year: '2024', posterPath: '/303.webp' },
  { id: '304', title: 'Skyline Sprint', year: '2020', posterPath: '/304.webp' },
  { id: '305', title: 'The Baker’s Dungeon', year: '2022', posterPath: '/305.webp' },
  { id: '306', title: 'Lanterns Adrift', year: '2025', posterPath: '/306.webp' },
];
