# Once last year's stock is carried over it is this year's own. An opening stock that is typed then comes on top, and so do its lots: they replaced last year's.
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
press Salva
press Attiva
make file giacenze.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;ACIDO|L25|31/03/2028|60|5
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.txt
press Importa
press Avvia
see Errori: 0
keys Return
quit

today 09/04/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
see Articoli registrati nel libro inventario: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Carico
fill Causale: INIZ
fill-cell 1 Articolo: ACIDO
fill-cell 1 Quantità: 5
to-cell 1 Quantità
keys F3
fill-cell 1 Lotto o matricola: L25
keys Ctrl+S Ctrl+S
see Salvat
choose Magazzino > Articoli
open ACIDO
field Giacenza: 65
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see L25 31/03/2028 65
