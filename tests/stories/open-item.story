# An open item typed by hand, and one that the journal opened
today 31/03/2026
begin in booked
choose Contabilità > Partite
picture items-list
press Nuovo
fill Cliente/fornitore: C00001
field Pagamento: RB3060
fill Causale: INC
see non si può usare su una partita
fill Causale: FV
fill Documento n.: 90
fill Data documento: 30/11/2025
field Anno: 25
fill Imponibile: 1000
fill IVA: 220
fill-cell 1 Data: 15/01/2026
fill-cell 1 Causale: INC
fill-cell 1 Importo: 700
fill-cell 2 Data: 20/01/2026
fill-cell 2 Causale: INSO
fill-cell 2 Importo: 30
field Totale: 1.220,00
field Saldo: 550,00
picture item
press Salva
see Salvato

# Instalments of its own
keys Ctrl+2
fill Cliente/fornitore: C00001
fill Causale: FV
fill Documento n.: 90
fill Data documento: 30/11/2025
fill Imponibile: 1220
field Fuori dalle rate: 1.220,00
press Scadenze
fill-cell 1 Scadenza: 31/01/2026
fill-cell 1 Rata: 600
field Fuori dalle rate: 620,00
picture item-preset
press Salva
see già registrato
fill Documento n.: 91
press Salva
see Le scadenze insieme non fanno l'importo
press Continua
see Salvato
keys Escape
open 214
field Saldo: 1.491,20
press Modifica
to-cell 1 Importo
type 5
see registrato in prima nota
fill-cell 2 Data: 30/03/2026
fill-cell 2 Causale: PAG
fill-cell 2 Importo: 91,20
press Salva
field Saldo: 1.400,00
picture item-linked
keys Ctrl+Up
field Documento n.: 214
