# The last grinders are on trial with a customer who orders them: they are delivered from his home, also where nothing leaves that isn't in stock.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Evadi solo ciò che è in giacenza: Sì
press Salva
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
keys F9 Return Return Escape
see Confermato
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
keys Ctrl+S
open In prova da lui, e ordinata
see Salvato
cell 1 Prezzo: 170,00
