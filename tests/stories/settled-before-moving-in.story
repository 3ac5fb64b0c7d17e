# A firm moves in in July. Half of an invoice on a cash basis was paid in June, and its VAT settled in other books: the year's settlement doesn't ask for it again.
today 20/07/2026
begin in emilia
choose Contabilità > Partite
keys Ctrl+N
fill Cliente/fornitore: C00002
fill Causale: FVC
fill Documento n.: 88
fill Data documento: 15/05/2026
fill Imponibile: 1000
fill IVA: 220
fill-cell 1 Data: 10/06/2026
fill-cell 1 Causale: INC
fill-cell 1 Importo: 610
keys Ctrl+S Escape
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 15/07/2026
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
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
press Modifica
fill Ultima liquidata: 30/06/2026
keys Ctrl+S
press Salva
choose Archivi > Chiudi tutte le finestre
quit

today 10/08/2026
start again EMILIA
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/07/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
printed IVA da versare | 220,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
press Stampa
press Avvia
printed IVA a debito | 220,00
printed Versamenti periodici e acconto, senza interessi | 220,00
