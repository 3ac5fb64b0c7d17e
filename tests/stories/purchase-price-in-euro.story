# An importer's supplier asks for dollars. His price stands on the article's card in euro, which says so: 7 dollars typed there became 7,70 in the next order.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Prezzo di acquisto: 7
keys Shift+Tab
focus Prezzo di acquisto
see In euro
