# A firm makes a causal and a type for the invoices of its second activity, and says no more than what they are: the customer owes them.
today 31/01/2026
begin in counter
choose Contabilità > Causali contabili
keys Ctrl+N
fill Codice: FAGR
fill Descrizione: Fattura agriturismo
pick Tipo: Fattura di vendita
field Partite: Apre una partita
pick Tipo: Generale
field Partite: Nessuna
pick Tipo: Fattura di vendita
fill Registro IVA: V1
keys Ctrl+S
see Salvato FAGR
choose Archivi > Chiudi tutte le finestre
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: AG
fill Descrizione: Fattura agriturismo
pick Documento: Fattura
fill Suffisso: AG
fill Causale magazzino: VEN
fill Causale contabile: FAGR
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: AG
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
row 1: Bar Aurora 1/AG 231,80
