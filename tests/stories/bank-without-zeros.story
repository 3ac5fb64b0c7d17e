# A bank's numbers are typed as they are spoken, and reach the other bank in full.
today 31/03/2026
begin in billed
choose Archivi > Banche
open B00002
press Modifica
fill ABI: 3069
fill CAB: 2600
field ABI: 03069
field CAB: 02600
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
press Avvia
keys Return
written riba.txt: 0306902600
