# The credit that the program before had left is typed once November is settled. The year's settlement knows it, and it isn't lost with the year.
steps settle
    choose Contabilità > Liquidazione IVA periodica
    field Liquida fino al: #
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra
today 10/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 15/11/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 401
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvat
keys Escape
close
do settle: 30/11/2026
printed IVA da versare | 220,00
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
press Modifica
fill Credito di periodo: 500
keys Ctrl+S
press Salva
choose Archivi > Chiudi tutte le finestre
quit

today 12/01/2027
start again EMILIA
do settle: 31/12/2026
press OK
printed Credito da riportare | 500,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
press Stampa
press Avvia
printed Credito riportato all'inizio | 500,00
printed Credito dell'anno | 500,00
