# An invoice was made out to the wrong customer. Whoever corrects him there reads what else still names the former one.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Fattura 1
press Modifica
keys Ctrl+*
fill Cliente: C00002
keys Ctrl+S
see Cambiato solo nel documento: cliente, pagamento.
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre

# the receipts would still go to his bank
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill Cliente/fornitore: C00002
keys Ctrl+S
see Questi effetti restano com'erano: 1, 2.
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
row 1: Hotel Gabbiano 463,60
choose Archivi > Chiudi tutte le finestre

# it was his after all, and the entry says so first
choose Contabilità > Prima nota
open Hotel Gabbiano
press Modifica
fill Cliente/fornitore: C00001
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Hotel Gabbiano
press Modifica
keys Ctrl+*
fill Cliente: C00001
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# without its entry the invoice itself names them
choose Contabilità > Prima nota
press Elimina
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Bar Aurora
press Modifica
keys Ctrl+*
fill Cliente: C00002
keys Ctrl+S
see Questi effetti restano com'erano: 1, 2.
keys Return
press Registra
see Salvato
choose Archivi > Chiudi tutte le finestre

# who pays by receipts now has none yet
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Fattura 2
press Modifica
keys Ctrl+*
fill Pagamento: RB3060
keys Ctrl+S
see Cambiato solo nel documento: pagamento.
see il documento non ne ha
keys Return
see Salvato

# a number that is taken
press Modifica
keys Ctrl+*
fill Numero: 1
keys Ctrl+S
see C'è già il numero 1, di Hotel Gabbiano
keys Return
focus Numero
fill Numero: 12
keys Ctrl+S
see Cambiato solo nel documento: numero.
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre

# His order was corrected first, with the price of what is still to come: what is on paper costs what it did
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Da ordine n.: 1
keys Return
fill-cell 1 Quantità: 20
keys F9 Return Return Escape
see Confermato
field Totale: 1.352,10
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Bar Aurora
press Modifica
fill Cliente: C00002
fill-cell 1 Prezzo: 30
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Bar Aurora
press Modifica
keys Ctrl+*
fill Cliente: C00002
field Totale: 1.352,10
keys Ctrl+S
see Cambiato solo nel documento: cliente, pagamento.
keys Return
see Salvato
quit
