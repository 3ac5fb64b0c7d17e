# Goods from outside the Union: their supplier asks for no VAT, the customs do. The goods cost what he asks, once, and the duties of 100.
today 31/03/2026
steps entry
    fill Data: 20/03/2026
    fill Causale: FA
    fill Cliente/fornitore: #
begin in emilia
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: F
fill Ragione sociale: Schweissag Bern
pick Nazione: Svizzera
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
do entry: F00006
fill Documento n.: 77
fill Data documento: 10/03/2026
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 2000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see bolletta doganale
keys Return
keys F1
opened Help/DBPN/DBPN.html
fill-cell 1 Aliquota: N2.1
keys Ctrl+S
see Salvato
do entry: F00000
fill Documento n.: 4411
fill Data documento: 12/03/2026
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 2100
fill-cell 1 Aliquota: 22
fill-cell 2 Conto: 30.01.001
fill-cell 2 Imponibile: -2000
fill-cell 2 Aliquota: N2.1
field Totale: 562,00
keys Ctrl+S
see Salvato

# The forwarding agent has paid the customs: what he asks back is no cost, and settles their bill.
do entry: F00004
fill Documento n.: 900
fill Data documento: 15/03/2026
fill-cell 1 Conto: 31.01.001
fill-cell 1 Imponibile: 80
fill-cell 1 Aliquota: 22
fill-cell 2 Conto: 13.01.002
fill-cell 2 Imponibile: 562
fill-cell 2 Aliquota: N1
keys Ctrl+S
see Salvato
keys Ctrl+N Ctrl+1
fill Data: 20/03/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00000
fill-cell 1 Conto avere: 13.01.002
fill-cell 1 Partita: 264411
fill-cell 1 Dare: 562
fill-cell 1 Avere: 562
keys Ctrl+S
see Salvato
steps balance
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Piano dei conti
    open #
do balance: 30.01.001
field Saldo: 2.100,00
do balance: 13.01.002
field Saldo:
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open F00000
press Contabilità
field Saldo:
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
press Stampa
press Avvia
printed IVA detratta | 479,60
