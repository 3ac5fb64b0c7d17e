# What leaves without a sale is invoiced to nobody: broken goods on their way to the producer, and a delivery that was refused.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: RESF
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
field Da fatturare: No
keys F9
press Salva così
keys Return
see non sarà fatturato
keys Return Escape
close
# The whole delivery comes back with the driver.
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9
open Altra merce
keys Return Return Escape
press Modifica
fill-cell 1 Quantità: 0
keys Ctrl+S
see Manca la quantità
press Continua
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see Non c'è nessun documento di trasporto da fatturare
see senza quantità
