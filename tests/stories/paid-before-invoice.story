# A supplier is paid on his pro forma. Who enters his invoice reads where that money still stands.
today 20/03/2026
begin in counter
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 10/03/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Dare: 1220
keys Ctrl+S
see Salvato: Registrazione 1
keys Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 77
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 2. Ha già 1.220,00 in acconto. Se è per la partita 2677, scrivila nella registrazione 1
picture paid-before
keys Escape
open PAG
press Modifica
fill-cell 1 Partita: 2677
keys Ctrl+S
see Salvato
close
choose Contabilità > Partite
row 1: 77 0,00

# So does who confirms the invoice of a customer who has paid before.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
not see come si paga
keys Return Escape
see Ha già 100,00 in acconto. Se è per la partita 261, scrivila nella registrazione 3
picture paid-before-sale

# Without terms it is overdue on its own day, and reminders go out: he reads so first.
keys Ctrl+N
fill Cliente: C00002
fill Pagamento:
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
see Non dice come si paga: risulta scaduta dal giorno stesso
picture unpaid
keys Escape

# The deposit for an order waits for that order's goods.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Spese e acconti
fill Caparra: 100
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
not see in acconto
