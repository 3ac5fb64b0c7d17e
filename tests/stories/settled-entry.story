# March is settled in April: the next invoice gets a day that can be used, and one of March says why it stays.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 20/03/2026
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
quit
today 16/04/2026
start again EMILIA
choose Contabilità > Liquidazione IVA periodica
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
field Data: 16/04/2026
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open 20/03/2026
see Periodo IVA chiuso
press Modifica
see l'IVA è già liquidata
