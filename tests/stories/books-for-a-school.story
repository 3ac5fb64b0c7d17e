# Books bear no VAT of ours, as their publisher has paid it: a firm's own code for that reaches the exchange as one that it takes.
today 12/03/2026
begin in counter
choose Contabilità > Aliquote IVA
keys Ctrl+N
fill Codice: 74C
fill Descrizione: IVA assolta dall'editore
pick Operazione: Fuori campo
fill Riferimento normativo: Art. 74 c. 1 lett. c DPR 633/72
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 IVA: 74C
keys F9 Return Return Escape
see Confermato
keys F11
see E' stato generato
not see potrebbe scartare
written IT*.xml: <Natura>N2.2<
