# 1.200 is more than a thousand also where prices have four decimals and quantities three.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Archivio
fill Dei prezzi in euro: 4
fill Delle quantità: 3
press Salva
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
to-cell 1 Quantità
type 5.000
keys Return
cell 1 Quantità: 5.000
fill-cell 1 Quantità: 1.250
see Il punto separa le migliaia: per 1,250 usa la virgola
fill-cell 1 Quantità: 0.125
not see usa la virgola
cell 1 Quantità: 0,125
fill-cell 1 Prezzo: 1.200
cell 1 Prezzo: 1.200,0000
keys Ctrl+S
see Salvat
keys Escape
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1.085
field Cambio in euro: 1,085000
keys Ctrl+S
