# Who is abroad has his country by the letters of his VAT number, typed or in a list that names none: he pays no Italian VAT.
today 12/01/2026
steps number
    press Anagrafica
    fill Partita IVA: #
steps party
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    keys Ctrl+N
    fill Codice: #
begin in counter
make file clienti.csv: Codice|Ragione sociale|Indirizzo|CAP|Località|Prov.|Partita IVA;0152|Gelateria del Titano|Via Piana 12|47890|San Marino|SM|SM12345
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
# The same list once more changes nothing.
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see Schede importate: 0, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: Titano
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Una ditta di San Marino non paga
keys Escape
close
press Abbandona

do party: F
fill Ragione sociale: Fruits Confits
do number: FR40303265045
not see non è corretta
field Nazione: Francia
field Codice ISO: FR
field Partita IVA: 40303265045
picture country-in-vat-number
# Whoever corrects the number keeps the country.
do number: 40303265046
field Nazione: Francia
keys Ctrl+S
see Salvat
do party: C
fill Ragione sociale: Hellas Gelato
do number: DE811907980
field Nazione: Germania
# That was another firm's: the right one says its country, too.
do number: IT12345678903
field Nazione: Italia
do number: DE811907980
do number: EL123456789
field Nazione: Grecia
field Partita IVA: 123456789
# One that was chosen stays.
pick Nazione: Slovenia
do number: DE50223054
field Nazione: Slovenia
pick Nazione: Italia
do number: 12345678903
field Nazione: Italia
do number: NL123456789B01
field Nazione: Olanda (Paesi Bassi)
field Partita IVA: 123456789B01
keys Ctrl+S
see Salvat

choose Archivi > Chiudi tutte le finestre
choose Archivi > Percipienti
keys Ctrl+N
fill Partita IVA: DE123456789
field Codice ISO: DE
field Partita IVA: 123456789
