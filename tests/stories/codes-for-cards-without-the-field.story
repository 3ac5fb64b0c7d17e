# An empty code is filled in where cards have the field: a group of accounts has no line in the balance sheet, nor a kit a supplier.
today 31/03/2026
begin in counter
choose Magazzino > Variazione dei codici
pick Archivio: Piano dei conti
pick Campo: Voce di bilancio
fill Nuovo codice: 60.05.05.05
press Varia
press Avvia
see Schede variate: 1.
keys Return
pick Archivio: Articoli
pick Campo: Fornitore
fill Nuovo codice: F00004
press Varia
press Avvia
see Schede variate: 4.
keys Return
close
quit
