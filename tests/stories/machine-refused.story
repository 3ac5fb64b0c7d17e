# Of two machines on a delivery note one is refused at the door: the note and its invoice name the other one alone.
today 05/01/2026
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: sì
pick Gestisci i lotti negli scarichi: sì
pick Gli articoli hanno: matricole
pick Nei documenti si stampano: sotto le righe
pick Riporta i lotti nelle fatture differite: sì
press Salva
press Attiva
see salvate
keys Escape
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: LAV
fill Descrizione: Lavatrice
fill Unità di misura: PZ
fill Prezzo: 400
pick Gestione lotti: Sì
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: LAV
fill-cell 1 Quantità: 3
to-cell 1 Quantità
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 2 Lotto o matricola: L2
fill-cell 3 Lotto o matricola: L3
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: LAV
fill-cell 1 Quantità: 3
to-cell 1 Quantità
keys F3
fill-cell 1 Lotto o matricola: L1
fill-cell 2 Lotto o matricola: L2
fill-cell 3 Lotto o matricola: L3
keys Ctrl+S
keys F9 Return Return Escape
press Modifica
fill-cell 1 Quantità: 1
to-cell 1 Quantità
keys F3
fill-cell 3 Quantità: 0
to-cell 1 Lotto o matricola
keys Ctrl+E
cell 1 Lotto o matricola: L2
keys Ctrl+S
see lotto L2
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
printed S/N L2
not printed S/N L1
not printed S/N L3
