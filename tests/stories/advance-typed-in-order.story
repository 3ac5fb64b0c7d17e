# Who typed the order has put down its deposit, whose invoice had no number yet. The invoice takes that place, and comes off the goods once.
today 30/04/2026
begin in counter
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    press Spese e acconti
    fill Prima fattura di acconto/Imponibile: 300
    keys F9 Return
steps new invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
steps deposit
    fill-cell 1 Descrizione: Acconto
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 300
    fill-cell 1 IVA: 22
    keys F9
    see È l'acconto dell'ordine 1 del 30/04/2026
steps deposit is
    press Spese e acconti
    field Prima fattura di acconto/Numero interno: #
    field Seconda fattura di acconto/Imponibile:
steps goods cost
    keys F6 Return
    fill Tipo: FT
    field Totale: #
    keys Escape
    press Abbandona
do order: 5
keys Escape
see Confermato
do new invoice
fill-cell 1 Articolo: #
do deposit
keys Return Return Return Escape
see L'acconto è segnato nell'ordine 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
do deposit is: 1
do goods cost: 793,00

# The next one's invoice was there before it.
do new invoice
fill-cell 1 Articolo: #
do deposit
press No
keys Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do order: 4
see La fattura di acconto 2 del 30/04/2026 è per quest'ordine?
keys Return Escape
see Confermato
do deposit is: 2
do goods cost: 561,20
