# An article with its first load, by keys; the movement is changed and deleted, and the stock follows each time.
today 31/03/2026
begin in emilia
choose Magazzino > Articoli
keys Ctrl+N
type mac
keys Return
type Macinacaffè
keys Return
type pz
keys Return
type 190
keys Return
field IVA: 22
field Prezzo con IVA: 231,80
field A magazzino: Sì
pick Gestione lotti: Sì
see L'azienda non gestisce i lotti
press Annulla
field Gestione lotti: No
fill Conto vendite: 40
keys F4
row 1: 40.01.001 Vendite di merci
keys Return
picture article
keys Ctrl+S
see Salvato MAC
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
type 02/03/2026
keys Return
type iniz
keys Return Return Return
field Magazzino: 01
caret 1 Articolo
type mac
keys Return
type 6
keys Return
type 80
keys Return
caret 2 Articolo
cell 1 Importo: 480,00
field Totale: 480,00
keys Up
picture movement
keys Ctrl+S
see Salvato: Carico 1
field Data: 02/03/2026
keys Escape
close

choose Magazzino > Articoli
row 1: MAC Macinacaffè 6
open MAC
field Giacenza: 6
press Acquisto
picture article-purchase
press Vendita
picture article-sale
press Progressivi
field Costo medio: 80,00
picture article-sums
keys Ctrl+PageDown
cell 1 Quantità: 6
picture article-deposits
keys Ctrl+PageDown
picture article-more
keys Escape
close

choose Magazzino > Movimenti di magazzino
open INIZ
press Modifica
fill-cell 1 Quantità: 9
keys Ctrl+S Escape
choose Magazzino > Articoli
row 1: MAC Macinacaffè 9
close
press Elimina
press Elimina
rows 0
close
choose Magazzino > Articoli
open MAC
field Giacenza: 0
quit
