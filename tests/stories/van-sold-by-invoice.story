# A van is sold with an invoice of Vendite. Norvo asks which asset it was, as it does for an entry that is typed, and the van isn't in use any more.
today 30/06/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 91
fill-cell 1 Conto: 02.01.006
fill-cell 1 Imponibile: 12000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see usa un conto di cespiti
keys Return
fill-cell 1 Descrizione: Furgone
fill-cell 1 Categoria: AM
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Data: 20/06/2026
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Furgone usato
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 11000
fill-cell 1 IVA: 22
to-cell 1 Quantità
keys F8
fill Conto: 02.01.006
press OK
keys F9 Return Return
see usa un conto di cespiti
keys Return
fill-cell 1 Cespite: 1260001
cell 1 Movimento: Vendita
keys Ctrl+S
see «Furgone» lascia l'azienda per intero?
picture van-sold
keys Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
open Furgone
see Venduto
press Altri dati
field Dismesso il: 20/06/2026

# Its delivery note, which has the same number, sells nothing.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 20/06/2026
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Furgone usato
fill-cell 1 Quantità: 1
keys F9 Return Return
not see Movimenti di cespiti
see Documento di trasporto 1
