# What is left of last year's VAT credit goes on: December's settlement says so, and so does the year's.
today 10/01/2027
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/12/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
press Modifica
fill Compensabile: 1000
keys Ctrl+S
press Salva
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/12/2026
fill Credito da usare: 220
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press OK
printed IVA da versare | 0,00
printed Credito dell'anno precedente ancora da usare | 780,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
press Stampa
press Avvia
printed Credito dell'anno precedente usato | 220,00
printed Credito dell'anno precedente ancora da usare | 780,00
