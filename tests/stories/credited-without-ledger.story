# Where the accountant keeps the books, a credit note comes off no receipt by itself: who credits work that the bank is still to collect hears so.
today 31/03/2026
steps charge
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: POSA
    fill-cell 1 Quantità: 10
    keys F9 Return
begin in counter
choose Manutenzione > Impostazioni dell'azienda
keys Ctrl+Up
pick I documenti di vendita passano in contabilità: No
press Salva
keys Return Escape
do charge: FT
keys Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do charge: NC
see I suoi effetti da presentare restano interi
