# Two grinders left by a note that has taken an advance off. The invoice that pays them with two that stay here takes it off in its place.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto macinacaffè
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 300
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see È per questa vendita?
press Sì
see Salvat
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
open già ritirata
see Salvat
field Totale: 561,20
