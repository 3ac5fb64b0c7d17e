# A table is kept: an entry is refused at the field, corrected, and shows what it belongs to.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
choose Magazzino > Nomenclatura combinata
see premi Nuovo per crearne una
press Nuovo
fill Codice: 01
fill Descrizione: Animali vivi
press Salva
# the next one follows; a part needs what it belongs to
keys Ctrl+2
fill Codice: 0203
see non è in tabella
fill Codice: 0102
field Capitolo: Animali vivi
see Tipo: Voce
fill Descrizione: Bovini
press Salva
see Salvato 0102
# a new card that is given up leaves the list where it was
fill Codice: 01
see già in tabella
keys Escape
press Abbandona
row 2: 0102 Bovini
rows 2
quit
