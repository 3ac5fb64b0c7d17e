# Who types a customer has his framework agreement in the head, and its prices in the rows. Another customer or day has
# his own; a field that was emptied stays so.
today 10/02/2026
begin in counter
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA26
fill Cliente: C00002
fill Valido dal: 01/01/2026
fill Valido al: 31/03/2025
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
keys Ctrl+S
see La data finale viene prima di quella iniziale.
fill Valido al: 31/03/2026
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Codice: BAR26
fill Cliente: C00001
fill Valido al: 31/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 180
keys Ctrl+S
see Salvato
# One that is made for its purchases is named by who wants it
keys Ctrl+N
fill Codice: ACQ26
fill Cliente: C00002
fill Fornitore: F00004
field Automatico: No
fill-cell 1 Articolo: MAC
fill-cell 1 Acquisto: 90
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
see Vale l'accordo quadro GARA26
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 170,00
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00003
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
cell 1 Prezzo: 170,00
cell 2 Prezzo: 22,50
fill Cliente: C00001
see Accordo quadro
cell 1 Prezzo: 180,00
fill Cliente: C00002
cell 1 Prezzo: 170,00
fill Data: 05/04/2026
see GARA26 non vale
keys Return
cell 1 Prezzo: 190,00
fill Data: 05/03/2026
cell 1 Prezzo: 170,00
fill Data:
not see non vale
fill Data: 05/03/2026
cell 1 Prezzo: 170,00

keys Ctrl+S
see Salvato

# A copy keeps it, and takes another customer's with him
keys Ctrl+D
press Cliente
field Accordo quadro: GARA26
press Righe
fill Cliente: C00001
cell 1 Prezzo: 180,00
press Cliente
field Accordo quadro: BAR26
press Righe
fill Cliente: C00002
press Cliente
field Accordo quadro: GARA26

# Who empties the field wants none, on another day neither
fill Accordo quadro:
see MAC, prezzo da 170 a 190
keys Return
press Righe
cell 1 Prezzo: 190,00
fill Data: 06/03/2026
press Cliente
field Accordo quadro:
keys Ctrl+S
see Salvato

# What he brings back costs what he paid the last time, on the next note as on a credit note
keys Ctrl+N
press Righe
fill Data: 07/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
cell 1 Prezzo: 170,00
cell 2 Prezzo: 190,00
keys Escape
press Abbandona
keys Ctrl+N
fill Data: 07/03/2026
fill Cliente: C00002
fill Tipo: NC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 190,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# Of two that hold the one that began last is proposed, and neither where they began together
choose Vendite > Accordi quadro
open ACQ26
press Modifica
pick Automatico: Sì
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
see Vale l'accordo quadro GARA26
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Accordi quadro
open ACQ26
press Modifica
fill Valido dal: 01/01/2026
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Cliente
field Accordo quadro:
fill Accordo quadro: ACQ26
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 190,00
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre

# An order brings its own in place of the one that is proposed
choose Vendite > Accordi quadro
open ACQ26
press Modifica
pick Automatico: No
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
see Vale l'accordo quadro GARA26
fill Da ordine n.: 1
press Cliente
field Accordo quadro: ACQ26
choose Archivi > Chiudi tutte le finestre
press Abbandona

# The next year's takes the place of the one that has ended, in a copy and in what was begun before
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA27
fill Cliente: C00002
fill Valido dal: 01/04/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 175
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 05/03
cell 1 Prezzo: 170,00
press Modifica
fill Data: 02/04/2026
see Vale l'accordo quadro GARA27
cell 1 Prezzo: 175,00
fill Data: 05/03/2026
cell 1 Prezzo: 170,00

# It isn't that of the original's day that comes back with him
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00001
fill Data: 02/04/2026
see BAR26 non vale
keys Return
fill Cliente: C00002
keys Return
cell 1 Prezzo: 175,00
press Cliente
field Accordo quadro: GARA27
choose Archivi > Chiudi tutte le finestre
press Abbandona

# Nobody has to answer for an agreement that no row has
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill Data: 02/04/2026
see L'accordo quadro BAR26 è finito
fill Sconto: 5
cell 1 Prezzo: 22,50

# Who sells again what he sold before there was one is asked about it, in each kind of card
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Data: 30/12/2025
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
cell 1 Prezzo: 190,00
keys Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate: Accordo quadro
see MAC, prezzo da 190 a 170
keys Return
cell 1 Prezzo: 170,00
press Cliente
field Accordo quadro: GARA26
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Mare
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 05/01/2026
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA28
fill Cliente: C00006
fill Valido dal: 01/02/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 160
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 05/01
keys Ctrl+D Ctrl+S
see MAC, prezzo da 190 a 160
keys Return
see Salvato
cell 1 Prezzo: 160,00

# But not where somebody had emptied the field
press Modifica
press Cliente
fill Accordo quadro:
see MAC, prezzo da 160 a 190
keys Return Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see Salvato
press Cliente
field Accordo quadro:

# It is told once, in the foot
keys Ctrl+D
fill Cliente: C00002
see MAC, prezzo da 190 a 170
keys Return
see Accordo quadro, Consegna.

# One that was typed comes back with its customer, in a copy too
press Cliente
field Accordo quadro: GARA26
fill Accordo quadro: ACQ26
see MAC, prezzo da 170 a 190
keys Return
press Righe
fill Cliente: C00006
see ACQ26 non vale
keys Return
fill Cliente: C00002
press Cliente
field Accordo quadro: ACQ26
