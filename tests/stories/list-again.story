# Articles come in from a spreadsheet, one line wrong. While that is mended there, the desk raises a price: the whole
# list comes again, and what was typed here stays. A price that is new in the list comes in.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/articoli.txt
    press Importa
    press Avvia

today 05/01/2026
begin in preset
make file articoli.txt: Codice|Descrizione|UM|Aliq. IVA|Prezzo;GAR|Garze|CF|22|6,90;CAL|Calza|PA|4|30;TUT|Tutore|PZ|44|50
do bring
see importate: 2, Errori: 1
press Chiudi
close
choose Magazzino > Articoli
open Garze
press Modifica
fill Prezzo: 7,50
fill Descrizione: Garze sterili
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
change file articoli.txt: 44 => 4
change file articoli.txt: 30 => 32
do bring
keys Return
see importate: 2, Errori: 0
see Cambiate qui nel frattempo, e non nel file: 1.
keys Return
close
choose Magazzino > Articoli
row 1: CAL Calza 32,00
row 2: GAR Garze sterili 7,50
row 3: TUT Tutore 50,00
