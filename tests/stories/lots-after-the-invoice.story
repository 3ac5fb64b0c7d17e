# An invoiced delivery note keeps its lots, on the window and on paper; a wrong lot is put right in Movimenti dei lotti, and
# a corrected weight takes the row's one lot along.
today 31/03/2026
steps print says
    press Stampa
    press Avvia
    printed #
    close
begin in stockroom
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Nei documenti si stampano: sotto le righe
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: BACCALA
fill Descrizione: Baccalà
fill Unità di misura: KG
fill Prezzo: 20
pick Gestione lotti: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: BACCALA
fill-cell 1 Quantità: 40
keys F3
fill-cell 1 Lotto o matricola: M1
fill-cell 1 Quantità: 25
fill-cell 1 Scadenza: 30/06/2026
fill-cell 2 Lotto o matricola: M2
fill-cell 2 Scadenza: 31/07/2026
keys Ctrl+S Ctrl+S
see Salvato: Carico 1
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 12/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: BACCALA
fill-cell 1 Quantità: 10
keys F3
type m1
keys Return Ctrl+S Ctrl+S
see Salvato
press Modifica
fill-cell 1 Quantità: 9
cell 1 Quantità: 9
cell 1 Lotti: *
keys F9 Return Return
printed Lotto M1, scade il 30/06/2026 | 9
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
press OK
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
cell 1 Lotti: *
see lotto M1
grey Lotti…
do print says: Lotto M1, scade il 30/06/2026 | 9
press Modifica
press Destinazione e trasporto
fill Aspetto dei beni: Scatole
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti dei lotti
see Hotel Gabbiano
open Scarico
press Modifica
fill-cell 1 Lotto o matricola: M2
cell 1 Quantità: 9
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
do print says: Lotto M2, scade il 31/07/2026 | 9
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Verifica dei lotti
press Verifica
press Avvia
printed Nessuna differenza: i lotti corrispondono ai movimenti.
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti dei lotti
open Scarico
press Modifica
fill-cell 1 Quantità:
keys Ctrl+S
see Manca la quantità
press Continua
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Verifica dei lotti
press Verifica
press Avvia
picture verification
printed Scarico 2 del 12/03/2026, BACCALA: 9 in magazzino, 0 nei lotti
