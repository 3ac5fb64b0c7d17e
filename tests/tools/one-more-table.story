# A table that exists in one source file alone: its menu line, its right, its list and its cards.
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
choose Magazzino > Colori
press Nuovo
fill Codice: RO
fill Descrizione: Rosso
fill In uso dal: 01/02/2026
press Salva
fill Codice: BL
fill Descrizione: Blu
press Salva
press Annulla
rows 2
row 1: BL Blu
type R
keys Return
field Descrizione: Rosso
field In uso dal: 01/02/2026
close
close
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Mario
press Permessi
press Nessuno
type Colori
pick Aprire: sì
see Colori no sì no no
