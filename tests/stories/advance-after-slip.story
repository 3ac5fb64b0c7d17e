# Another customer is typed by a slip: once he is corrected, the advance that was named is taken off again.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 300
keys F9 Return Return Escape
steps name it and slip
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 3
    press Spese e acconti
    fill Prima fattura di acconto/Numero interno: 1
    fill Prima fattura di acconto/Imponibile: 100
    press Righe
    fill Cliente: C00001
    press Spese e acconti
    field Prima fattura di acconto/Numero interno:
    press Righe
    fill Cliente: C00002
    press Spese e acconti
    field Prima fattura di acconto/Numero interno: 1
    field Prima fattura di acconto/Imponibile: 100,00
    field Prima fattura di acconto/Imposta: 22,00
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
do name it and slip
field Totale: 573,40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
do name it and slip

# Who had none before stays without.
keys Ctrl+S Escape Ctrl+N
fill Cliente: C00001
fill Cliente: C00002
press Spese e acconti
field Prima fattura di acconto/Numero interno:
