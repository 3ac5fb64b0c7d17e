# The electricity bill says 18 May. Where its terms give the day, the table says which ones let it be typed; with those it is.
today 30/04/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 28/04/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 300
fill-cell 1 Conto: 31.02.001
fill-cell 1 Imponibile: 200
fill-cell 1 Aliquota: 22
press Scadenze
click 28/05/2026
type 18
see scegline uno a giorni indicati: BBDATA
picture bill-locked-day
press Righe
fill Pagamento: BBDATA
press Scadenze
fill-cell 1 Scadenza: 18/05/2026
picture bill-own-day
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario fornitori
press Stampa
press Avvia
printed 18/05/2026 | 300 | 244,00
