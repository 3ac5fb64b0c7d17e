# A supplier of whom we have nothing yet, or who has one price for all sizes, sends his list: what he asks of us is no price of ours. His
# articles come in if we want them.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
steps article
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open #
today 12/01/2026
begin in preset
make file fornitori.csv: Codice|Ragione sociale;F00041|Tute Veneto S.r.l.;F00042|Guanti Lazio
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
see Schede nuove: 2, cambiate: 0
keys Return

# The first list of our own isn't asked about, though somebody has typed an article to try the program.
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: PROVA
fill Descrizione: Prova
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
make file tute.csv: Codice|Descrizione|UM|Prezzo;T10M|Tuta blu M|PZ|25,74;T10L|Tuta blu L|PZ|25,74
add lines tute.csv 8: G#|Guanto #|PZ|9
do take in: tute
press Avvia
see Schede nuove: 10, cambiate: 0
keys Return

make file listino tute veneto 2026.csv: Cod. art.|Descrizione|Prezzo;10-B|Tuta blu, tutte le taglie|14,73;T10M|Toppa|3,10;30-B|Gilet|
do take in: listino tute veneto 2026
see Se questo elenco è di un fornitore
picture new-catalogue
field Fornitore: F00041
field Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see Schede importate: 2, Errori: 1
see Schede nuove: 2, cambiate: 0
press Chiudi
do article: 10-B
field Prezzo:
press Acquisto
field Prezzo di acquisto: 14,73
field Suo codice: 10-B
do article: T10M
field Prezzo: 25,74

# Next year he has one article more, which stays out unless we want it.
make file listino tute veneto 2027.csv: Cod. art.|Descrizione|Prezzo;10-B|Tuta blu, tutte le taglie|15,10;20-B|Salopette|13,20
do take in: listino tute veneto 2027
field Aggiungi gli articoli nuovi: No
press Continua
press Avvia
see Schede nuove: 0, cambiate: 1
press Chiudi
file *listino tute veneto 2027.err
press Importa
field Fornitore: F00041
field Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see Schede nuove: 1, cambiate: 0
keys Return
do article: 20-B
press Acquisto
field Prezzo di acquisto: 13,20

# New articles of our own come in as before, once that is said. Where nothing tells whose they are, a hasty key says neither.
make file novità.csv: Codice|Descrizione|Prezzo;T30|Gilet|19
do take in: novità
field Prezzi:
press Continua
see Questo campo è obbligatorio
pick Prezzi: Nostri per i clienti
press Continua
press Avvia
see Schede nuove: 1, cambiate: 0
keys Return
do article: T30
field Prezzo: 19,00

# Who sells under his supplier's codes isn't asked about prices that are near his own.
make file nuovi prezzi.csv: Codice|Descrizione|Prezzo;10-B|Tuta blu, tutte le taglie|26,50;20-B|Salopette|24
do take in: nuovi prezzi
pick Prezzi: Nostri per i clienti
press Continua
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
change file nuovi prezzi.csv: 26,50 => 27
do take in: nuovi prezzi
press Avvia
see Schede nuove: 0, cambiate: 1
keys Return
make file listino 2028.csv: Codice|Descrizione|Prezzo;10-B|Tuta blu, tutte le taglie|15,60;20-B|Salopette|13,70
do take in: listino 2028
field Fornitore: F00041
press Continua
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
do article: 10-B
field Prezzo: 27,00
press Acquisto
field Prezzo di acquisto: 15,60
