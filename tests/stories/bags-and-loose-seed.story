# Seed is kept by the kilo. A customer has ordered three bags of 25 and ten kilos: who types both rows has each in its own unit. A bar code reader still counts a
# kilo at a time
today 07/09/2026
steps begin
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: SEME
fill Descrizione: Seme mais
fill Unità di misura: KG
fill Seconda unità: SA
fill Che contiene: 25
fill Prezzo: 7
keys Ctrl+S
see Salvat
do begin: Ordini > Ordini clienti
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: SEME
fill-cell 2 Quantità: 10
keys F9 Return Escape
see Confermato
do begin: Vendite > Documenti di vendita
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: SEME
cell 2 U.m.: KG
fill-cell 2 Quantità: 10
keys Ctrl+S
keys Return
see Salvat
field Totale: 725,90
cell 1 U.m.: SA

do begin: Ordini > Ordini clienti
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
pick Ogni lettura aggiunge un pezzo: Sì
press Salva
do begin: Vendite > Documenti di vendita
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 2 Articolo: SEME
cell 1 U.m.: KG
cell 1 Quantità: 2
