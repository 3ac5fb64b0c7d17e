# Who puts a code in the place of another in some cards, or lists some, is asked for conditions on those cards.
today 12/03/2026
begin in counter
choose Magazzino > Variazione dei codici
pick Archivio: Articoli
pick Campo: IVA
fill Vecchio codice: 22
fill Nuovo codice: 10
press Altre condizioni
type Codice
keys Return
type =MAC
keys Return
press OK
press Varia
press Avvia
see Schede variate: 1.
keys Return
choose Archivi > Chiudi tutte le finestre

choose Archivi > Anagrafiche contabili
pick Elenca: Clienti
press Altre condizioni
type Ragione sociale
keys Return
type aurora
keys Return
press OK
press Stampa
press Avvia
printed C00001
not printed C00002
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Anagrafiche
pick Archivio: Classi di sconto
grey Altre condizioni
pick Archivio: Banche
press Altre condizioni
type Banca
keys Return
type padana
keys Return
press OK
press Stampa
press Avvia
printed B00002
not printed B00001
choose Archivi > Chiudi tutte le finestre

# The definitive list settles with every agent.
choose Vendite > Elenco delle provvigioni
pick Tipo di stampa: Definitiva
grey Altre condizioni
