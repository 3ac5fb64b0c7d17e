# A delivery note of the tenth that is typed at the month's end has the offer of the tenth; for another day its prices are asked
# about, and what is left stays.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open MAC
press Modifica
press Vendita
fill Offerta/Prezzo di vendita: 150
fill Offerta/Dal: 01/03/2026
fill Offerta/Al: 15/02/2026
keys Ctrl+S
see La data finale viene prima di quella iniziale.
fill Offerta/Al: 15/03/2026
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Cliente: gabbiano
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 150,00
fill Data: 20/03/2026
see MAC, prezzo da 150 a 190
picture offer-of-another-day
keys Escape
cell 1 Prezzo: 150,00
keys Ctrl+S
see Salvat
cell 1 Prezzo: 150,00
press Modifica
fill Data: 10/03/2026
fill Data: 21/03/2026
keys Return
cell 1 Prezzo: 190,00

# While the date is empty it is none: nothing is asked, and a new row costs what the others do.
fill Data: 10/03/2026
keys Return
cell 1 Prezzo: 150,00
fill Data:
not see prezzo da
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
cell 2 Prezzo: 150,00
keys Ctrl+S
see Questo campo è obbligatorio
fill Data: 11/03/2026
cell 1 Prezzo: 150,00
cell 2 Prezzo: 150,00
