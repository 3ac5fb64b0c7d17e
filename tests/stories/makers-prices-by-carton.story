# A maker's list has his prices by the carton, which only a column says that Norvo has no place for. Whoever goes on
# without it reads so; with the carton as its unit the list is right.
today 07/09/2026
steps article
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open FIT001
    press Acquisto
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: FIT001
fill Descrizione: Fitofarmaco 1 l
fill Unità di misura: PZ
fill Seconda unità: CT
fill Che contiene: 12
fill Prezzo: 15,30
press Acquisto
fill Fornitore: F00004
fill Suo codice: 000007
fill Prezzo di acquisto: 10,55
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
make file Listino.csv: Codice|Descrizione|Confezione|Prezzo;7|FITOFARMACO 1|Cartone 12 fl.|132,00
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/Listino.csv
press Importa
fill Fornitore: F00004
press Continua
see Confezione
press Importa le altre
press Avvia
see Warning: 1
written *Listino.msg: forse è quello di una confezione intera
keys Return
make file Listino.csv: Codice|Descrizione|UM|Prezzo;7|FITOFARMACO 1|CT|132,00
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/Listino.csv
press Importa
fill Fornitore: F00004
press Continua
press Avvia
not see Warning: 1
keys Return
do article
field Prezzo di acquisto: 11,00
