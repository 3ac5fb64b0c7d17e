# The discount of payment terms is for who has none. Beside another one the document says which stays.
today 10/02/2026
begin in counter
choose Contabilità > Tabelle > Condizioni di pagamento
open BB30
press Modifica
fill Sconto: 3
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Sconto: 10
fill Pagamento: BB30
see Resta lo sconto 10: quello del pagamento, 3
field Sconto: 10
picture discount-stays
