# A customer has thirty days, but his invoice says at once. That is noticed when its VAT is settled and its entry closed: the open
# item takes the right terms, and nobody reminds him.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Data: 20/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open Hotel Gabbiano
press Modifica
grey Pagamento
choose Archivi > Chiudi tutte le finestre
quit

today 16/04/2026
start again COUNTER
choose Contabilità > Liquidazione IVA periodica
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open Hotel Gabbiano
press Modifica
grey Imponibile
fill Pagamento: BB30
cell 1 Scadenza: 20/04/2026
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 20/04/2026 | 1 | BB30 | 463,60
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open Hotel Gabbiano
field Pagamento: BB30
press Scadenze
cell 1 Scadenza: 20/04/2026
