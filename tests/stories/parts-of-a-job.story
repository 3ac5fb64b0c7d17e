# The parts of a job go to the site with a delivery note, and its invoice charges all at a lump sum: the note isn't
# invoiced once more. Without that invoice it is.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps new
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
steps in words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 900
steps note is
    do close
    choose Vendite > Documenti di vendita
    row 1: 463,60 #
begin in counter
choose Vendite > Documenti di vendita
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Da fatturare

# An advance comes before the work.
do new: FT
fill-cell 1 Articolo: #
do in words: Acconto impianto
keys Ctrl+S
see Salvat
do close
choose Vendite > Documenti di vendita
press Elimina
press Elimina

do new: FT
fill-cell 1 Articolo: #
do in words: Impianto bar, a corpo
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: A dedurre acconto
fill-cell 2 Quantità: -1
fill-cell 2 Prezzo: 100
keys Ctrl+S
see Il DdT 1 del 31/03/2026 è ancora da fatturare: Macinacaffè. Fa parte di questo lavoro?
picture parts-of-a-job
press Sì
see Salvat
do note is: Confermato
# Its goods are sold by that invoice, and by no other document.
do close
choose Vendite > Documenti di vendita
open 976
keys F9 Return Return Escape
see Confermato
do close
choose Vendite > Stampe > Statistiche di vendita
press Stampa
press Avvia
printed Totale generale | 800,00
# They cost something, which the lump sum has to earn first.
press Chiudi
pick Raggruppa per: Cliente
pick E poi per: Articolo
press Stampa
press Avvia
printed MAC | 2,00 | 160,00
printed Totale generale | 800,00 | 160,00 | 400,00
# Work in words has no code to show
printed Righe di descrizione
not printed ################

# It is deleted: the note waits again.
do close
choose Vendite > Documenti di vendita
press Elimina
press Elimina
do note is: Da fatturare

# Goods are part of no hours, nor of a call that costs less than they do.
do new: FT
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 20
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Diritto di chiamata
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 30
keys Ctrl+S
see Salvat
do note is: Da fatturare

# Haste says no.
do new: FT
fill-cell 1 Articolo: #
do in words: Impianto bar, a corpo
keys Ctrl+S
see Fa parte di questo lavoro?
keys Return
see Salvat
do note is: Da fatturare

# Half of the work is invoiced, and its goods are part of it, too. One is left over: it comes back for nothing, as it was charged. What he
# has bought since was paid for.
do new: FT
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 0,5
fill-cell 1 Prezzo: 900
keys Ctrl+S
see Fa parte di questo lavoro?
press Sì
see Salvat
do note is: Confermato
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
cell 2 Prezzo:
fill-cell 2 Quantità: 1
cell 2 Prezzo: 190,00
keys Ctrl+S
open Altra merce
see Salvat
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
cell 1 Prezzo: 190,00
