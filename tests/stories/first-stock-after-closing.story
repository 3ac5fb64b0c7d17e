# The year was closed without its inventory. An article that had no stock then gets its first one from a list; one that had some doesn't get it twice.
today 01/10/2026
begin in preset
make file articoli.txt: Codice|Descrizione|Prezzo di vendita;SAPONE|Sapone|3;SPUGNA|Spugna|2
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Errori: 0
keys Return
make file giacenze.txt: Articolo|Quantità|Valore unitario;SAPONE|60|1
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.txt
press Importa
press Avvia
see Errori: 0
keys Return
quit

today 07/01/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 01/01/2026
press Consolida
press Avvia
see Movimenti consolidati: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
keys Return
make file arrivi.txt: Articolo|Quantità|Valore unitario;SAPONE|70|1;SPUGNA|20|1
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/arrivi.txt
press Importa
press Avvia
see importate: 1, Errori: 1
keys Return
written *.err: SAPONE
not written *.err: SPUGNA
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Giacenze e valorizzazione
press Stampa
press Avvia
printed SAPONE | 60,00
printed SPUGNA | 20,00
