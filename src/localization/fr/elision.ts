/** "de Paul", but "d'Anna". */
export const de = (name: string): string => (/^[aeiouàâæéèêëîïôœùûü]/i.test(name) ? `d'${name}` : `de ${name}`);
