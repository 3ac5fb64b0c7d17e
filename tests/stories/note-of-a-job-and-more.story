# A note has the spare part of a repair, which is charged at a lump sum, and cups that are sold. Norvo says what to do, and only the cups are invoiced.
today 31/03/2026
screen 1366 768
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Riparazione, a corpo
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 900
keys Ctrl+S
see Se lo è solo in parte, rispondi No e togli nel DdT il prezzo di quella parte
picture note-of-a-job-and-more
keys Return
see Salvat
press Precedente
press Modifica
fill-cell 1 Prezzo: 0
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
printed Macinacaffè | PZ | 1 | 22
printed Tazzine | CF | 6 | 22,50 | 135,00
