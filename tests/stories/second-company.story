# The second shop is a company of its own: it takes the first one's articles, and counts its own stock. A hasty key
# brings nothing in, for the stock of stored cards can't follow.
today 15/12/2026
begin in counter
choose Manutenzione > Esporta…
pick Archivio: Articoli
file ~/articoli.txt
press Esporta
press Avvia
see Schede esportate
keys Return
close

at anna
begin in preset
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/../articoli.txt
press Importa
press Avvia
see Il file ha anche saldi o giacenze.
keys Return
not see Schede importate
file ~/../articoli.txt
press Importa
press Avvia
press Solo le schede
see importate: 4, Errori: 0, Warning: 0
keys Return
file ~/../articoli.txt
press Importa
press Avvia
press Solo le schede
see Errori: 0, Warning: 0
keys Return
make file giacenze.csv: Articolo,Quantità,Valore unitario;MAC,2,80
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Errori: 0, Warning: 0
keys Return
close
choose Magazzino > Articoli
row 1: MAC Macinacaffè PZ 190,00 22 2
