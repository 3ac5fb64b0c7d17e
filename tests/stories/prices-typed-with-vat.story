# Who types his prices with VAT types the same figure in a quote, in an order and in an invoice.
today 31/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
press Documenti
pick Scrivo i prezzi delle righe con l'IVA: Sì
keys Ctrl+S
see Le impostazioni sono state salvate
keys Escape

steps priced
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 122
    cell 1 Prezzo: 100,00
    field Totale: 122,00
    keys Escape
    press Abbandona
    choose Archivi > Chiudi tutte le finestre
choose Vendite > Preventivi
keys Ctrl+N
do priced
choose Ordini > Ordini clienti
keys Ctrl+N
do priced
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
do priced

# So is the one that the customer was offered.
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 122
keys Ctrl+S
see Salvato: Preventivo 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
see offerto a 122,00 con IVA, preventivo 1
fill-cell 1 Prezzo: 122
to-cell 1 Quantità
not see offerto
choose Archivi > Chiudi tutte le finestre
press Abbandona

# And that of a kit, which the order has in its parts.
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: BAR
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 109,80
keys Ctrl+S
see Salvato: Preventivo 2
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: BAR
press Inserisci
see Corredo per bar offerto a 109,80 con IVA, preventivo 2
kill
