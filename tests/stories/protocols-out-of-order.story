# A purchase registered with the day before: the register says which one, and how the print will count.
today 30/04/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
steps purchase
    fill Causale: FA
    fill Cliente/fornitore: F00004
    fill Documento n.: #
    fill-cell 1 Conto: 31.02.003
    fill-cell 1 Imponibile: 100
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
fill Data: 06/03/2026
do purchase: 1
fill Data: 10/03/2026
do purchase: 2
fill Data: 09/03/2026
do purchase: 3
see Salvato: Registrazione 3
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Stampa dei registri IVA
pick Stampa definitiva: Sì
press Stampa
press Avvia
see Dopo il protocollo 1 del 06/03/2026 viene il n. 3 del 09/03/2026. Se continui, la stampa sarà di prova.
picture protocols-out-of-order
press Annulla
press Stampa
keys Shift+Ctrl+Return
press OK
see Se continui, potrai registrare lo stesso la stampa come definitiva.
press Continua
press Registra
press Chiudi
field Stampato fino al: 30/04/2026
