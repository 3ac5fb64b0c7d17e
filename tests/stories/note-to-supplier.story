# Goods go back to a supplier with a delivery note in the firm's own numbering: he credits them, and no customer pays for them.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 03/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 30
fill-cell 1 Valore unitario: 12
keys Ctrl+S
open Altra merce
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N

# An invoice goes to a customer alone.
fill Tipo: FT
fill Cliente: F00004
see Questo è un fornitore, e a lui va solo un documento di trasporto
keys Delete
fill Tipo: DT
fill Cliente: Ingros
row 1: F00004 Ingrosso Padano
keys Return
field Causale: RESF
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
cell 1 Prezzo: 12,00
press Destinazione e trasporto
fill Colli: 3
fill Peso: 12
press Righe

# A slip of the hand: a customer buys them, at his price.
fill Cliente: C00001
keys Return
field Causale: VEN
cell 1 Prezzo: 22,50
fill Cliente: F00004
keys Return
field Causale: RESF
cell 1 Prezzo: 12,00
fill Causale: VEN
see A un fornitore la merce va per un reso
type RESF
keys Tab
fill Tipo: FT
see Questo è un fornitore
type DT
keys Tab
keys F9 Return Return
printed FORNITORE | PARTITA IVA
printed F00004 | 09418630365 | Reso
keys Escape
see DdT 1 · Ingrosso Padano
not see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
field Giacenza: 10
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
fill Giacenze al: 31/03/2026
press Stampa
press Avvia
printed Totale | 120,00 | 120,00
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
see Non c'è nessun documento di trasporto da fatturare
keys Return
