# A consultant under the flat-rate scheme gets his whole fee: nothing is withheld, and his certificate says so.
today 16/05/2026
begin in emilia
choose Archivi > Percipienti
keys Ctrl+N
fill Codice: P1
fill Fornitore: F00004
fill Causale: FORF
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 5
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: FORF
keys Ctrl+S
keys Return
field Non imponibile: 1.000,00
field Ritenuta:
field Da pagare: 1.000,00
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Dare: 1.000,00
keys Ctrl+S
keys Return Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Certificazioni dei compensi
press Stampa
press Avvia
printed 1 | 5 | 10/04/2026 | 10/04/2026 | 1.000,00 | 1.000,00 | 1.000,00
