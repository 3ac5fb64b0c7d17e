# On New Year's Eve the stock is counted into a spreadsheet, and comes in as the new year's opening stock. The lots have what was counted, as their articles do:
# also one that nobody has found any more, and one of which some was sold since.
steps take in
    choose Archivi > Chiudi tutte le finestre
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#.txt
    press Importa
    press Avvia
    see Errori: 0
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 01/10/2026
begin in preset
make file articoli.txt: Codice|Descrizione|Gestione lotti|Prezzo di vendita;ACIDO|Acido muriatico|Sì|14
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Il lotto deve esistere: Sì
pick Non scaricare più della sua giacenza: Sì
press Salva
press Attiva
make file giacenze.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;ACIDO|L24|31/03/2027|7|5;ACIDO|L25|31/03/2028|60|5
do take in: giacenze
quit

today 09/01/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
make file conta.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;ACIDO|L25|31/03/2028|58|5
choose Magazzino > Lotti
see L25 31/03/2028 60
do take in: conta
choose Magazzino > Articoli
open ACIDO
field Giacenza: 58
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
open L25
field Giacenza: 58
press Scheda
picture counted-lots-card
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
open L24
field Giacenza: 0
choose Archivi > Chiudi tutte le finestre

# The movement is corrected, and the lots stay as they are. Once it is deleted, they are as last year left them.
choose Magazzino > Movimenti di magazzino
open 01/01/2027
press Modifica
fill DdT n.: 5
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see L24 31/03/2027 0
see L25 31/03/2028 58
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys End
press Elimina
picture counted-lots-deleted
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see L24 31/03/2027 7
see L25 31/03/2028 60
choose Archivi > Chiudi tutte le finestre

# What has left since New Year is no longer there, and each deposit may have been counted for itself.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Data: 05/01/2027
fill Causale: RETS
fill-cell 1 Articolo: ACIDO
fill-cell 1 Quantità: 12
to-cell 1 Quantità
keys F3
fill-cell 1 Lotto o matricola: L25
keys Ctrl+S Ctrl+S
see Salvat
make file depositi.txt: Articolo|Lotto|Quantità|Valore unitario|Deposito;ACIDO|L25|50|5|01;ACIDO|L25|8|5|02
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/depositi.txt
press Importa
field Quantità: Iniziali, prima di ogni movimento
press Continua
press Avvia
see Errori: 0
keys Return
choose Magazzino > Articoli
open ACIDO
field Giacenza: 46
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see L24 31/03/2027 0
see L25 31/03/2028 46
