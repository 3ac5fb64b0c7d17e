# An invoice with deferred VAT from before Norvo, an operation of the yearly communication, and Intrastat.
today 31/03/2026
begin in european
choose Contabilità > IVA differita
keys Ctrl+N
fill Cliente/fornitore: C00003
fill Documento n.: 91
fill Data documento: 15/12/2025
field Anno: 25
fill Causale: FVD
fill Data registrazione: 15/12/2025
fill Imponibile: 1000
fill IVA: 220
fill-cell 1 Esigibile dal: 20/01/2026
fill-cell 1 Causale: INCD
fill-cell 1 IVA: 66
field IVA da esigere: 154,00
picture deferred-vat
keys Ctrl+S
see Salvato

choose Contabilità > Situazione dell'IVA differita
pick Stampa: Riepilogo di un anno
pick Con incassi e pagamenti: Sì
press Stampa
press Avvia
printed Comune di Valfonda | 1.000,00 | 220,00 | 66,00 | 154,00
picture of page deferred-vat-year

choose Contabilità > Operazioni rilevanti IVA
keys Ctrl+N
field Anno: 2026
fill Cliente/fornitore: C00002
field Partita IVA: 09374020999
fill Imponibile: 100
fill IVA: 22
field Totale: 122,00
picture vat-operation
keys Ctrl+S
see Salvato

choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see Schede Intrastat create: 3.
keys Return
printed MOKA | 76151080 | 500,00
picture of page intrastat

choose Contabilità > Intrastat
open MAC
field Valore fatturato: 160,00
picture intrastat-purchase
keys Ctrl+N Ctrl+2
type 15/05/2026
keys Return
field Trimestre: 2
focus Cliente
fill Cliente: C00007
field Destinazione: FR
fill Articolo: MOKA
field Nomenclatura: 76151080
keys Ctrl+S
see Salvato
