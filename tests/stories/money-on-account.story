# Who has paid before his invoice, or was paid, owes the rest: lists, letters and payments say so.
today 31/01/2026
begin in emilia
steps close
    choose Archivi > Chiudi tutte le finestre

steps on account
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Data: 13/01/2026

do on account
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Dare: 1800
keys Ctrl+S
see Salvato
keys Ctrl+2
fill Data: 20/01/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 88
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 6000
fill-cell 1 Aliquota: N2.2
keys Ctrl+S
see Ha già 1.800,00 in acconto
do close

# The list under the rows and the payment
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 27/01/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Partita: 2688
cell 1 Dare: 4.200,00
cell 1 Avere: 4.200,00
see In acconto
see -1.800,00
keys Escape
press Abbandona
do close

choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario fornitori
press Stampa
press Avvia
printed In acconto | -1.800,00
printed Totale generale | 4.200,00
keys Escape
pick Prospetto: Scadenzario fornitori per data
press Stampa
press Avvia
printed 4.200,00
keys Escape
pick Prospetto: Estratto conto fornitori
press Stampa
press Avvia
printed In acconto | -1.800,00
printed Saldo Totale | 4.200,00
do close

# A customer is asked for the rest, and not once he has paid it
do on account
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 1000
keys Ctrl+S
see Salvato
keys Ctrl+2
fill Data: 20/01/2026
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Ha già 1.000,00 in acconto
do close
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed In acconto | -1.000,00
printed Totale | 220,00
keys Escape
do close

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 31/01/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
cell 1 Avere: 220,00
keys Ctrl+S
see Salvato
do close
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
see Nessun
