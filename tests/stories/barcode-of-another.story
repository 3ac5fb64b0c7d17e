# Two articles with one barcode: the scanner sells one for the other. Who types it is asked, and a list that brings it says so.
today 12/01/2026
begin in counter
make file articoli.txt: Codice|Descrizione|Codice a barre;A1|Detergente|8001234001001;A2|Tovaglioli|8001234001001
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 0, Warning: 1
keys Escape
close
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: A3
fill Descrizione: Piatti
fill Codice a barre: 8001234001001
press Salva
see Anche un altro articolo ha questo codice a barre
picture barcode-of-another
keys Escape
fill Codice a barre: 8001234001018
press Salva
close
open A3
field Codice a barre: 8001234001018

# Norvo has proposed a barcode that a list takes meanwhile: the open card gets the next one, and nobody is asked.
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Articoli
pick Assegna da solo i codici a barre: sì
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
field Codice a barre: 0000000000017
fill Codice: A4
fill Descrizione: Posate
make file altri.txt: Codice|Descrizione|Codice a barre;B1|Bicchieri|0000000000017
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/altri.txt
press Importa
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
press Salva
see Salvato
close
open A4
field Codice a barre: 0000000000024
