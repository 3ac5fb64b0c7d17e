# Lots are called alike on the delivery note, on the month's invoice and on the sheet with which expired goods go back to
# their producer; a sale is offered first the lot that expires first, and who types no expiry is led back to it.
today 31/03/2026
begin in stockroom
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Nei documenti si stampano: sotto le righe
pick Riporta i lotti nelle fatture differite: sì
press Salva
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Padano
press Modifica
fill Indirizzo: Via Po 3
fill Località: Pavia
fill CAP: 27100
fill Provincia: PV
keys Ctrl+S
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CREMA
fill Descrizione: Crema mani
fill Unità di misura: PZ
fill Prezzo: 20
pick Gestione lotti: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CREMA
fill-cell 1 Quantità: 12
keys F3
fill-cell 1 Lotto o matricola: A1
fill-cell 1 Quantità: 5
fill-cell 1 Scadenza: 10/03/2026
fill-cell 2 Lotto o matricola: B2
fill-cell 2 Quantità: 4
fill-cell 2 Scadenza: 31/12/2026
fill-cell 3 Lotto o matricola: C3-20260105-0042
keys Ctrl+S
see Senza scadenza questo lotto non si potrà vendere
keys Return
caret 3 Scadenza
fill-cell 3 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato: Carico 1
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 12/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: CREMA
fill-cell 1 Quantità: 4
keys F3 F4
row 1: C3-20260105-0042
row 2: B2
row 3: A1
keys Return Return
cell 1 Quantità: 3
to-cell 2 Lotto o matricola
keys F4
row 1: B2
row 2: A1
keys Return Ctrl+S
see lotti C3-20260105-0042, B2
keys F9 Return Return
printed Lotto C3-20260105-0042, scade il 30/06/2026
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
printed Lotto C3-20260105-0042, scade il 30/06/2026
press Crea le fatture
press OK
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+2
fill Data: 14/03/2026
fill Causale: RESF
fill DdT n.: 7
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: CREMA
fill-cell 1 Quantità: 5
keys F3
fill-cell 1 Lotto o matricola: A1
keys Ctrl+S
press Stampa
press Avvia
printed Documento di trasporto 7
printed F00004 | Reso
printed Via Po 3
printed Lotto A1, scade il 10/03/2026
not printed Totale
picture of page back-to-supplier
