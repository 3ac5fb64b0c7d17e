# Makers write their codes with blanks and strokes. Who types them as they are spoken finds the article, also under F4.
today 10/03/2026
begin in counter
make file articoli.txt: Codice|Descrizione|Prezzo di vendita|IVA;0 986 901 101|Candela|9,00|22;W 703/4|Filtro olio|7,00|22;W 7030/4|Filtro aria|8,00|22;125|Vite da 125|1,00|22
add lines articoli.txt 60: W7#|Filtro #|1,00|22
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see importate: 64, Errori: 0
keys Return
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: 0986901101
cell 1 Articolo: 0 986 901 101
fill-cell 2 Articolo: w703/4
cell 2 Articolo: W 703/4
fill-cell 3 Articolo: W7030-4
cell 3 Articolo: W 7030/4
to-cell 4 Articolo
type 0986901101
keys F4
row 1: 0 986 901 101 Candela
keys Return
cell 4 Articolo: 0 986 901 101

# A stroke that is typed means something: 12.5 isn't 125.
fill-cell 5 Articolo: 12.5
see Nessun
