# The deposit on a crate is excluded from VAT whoever buys the beer: it is no sale under a declaration of intent, nor one within the Union.
today 20/10/2026
begin in counter
make file articoli.csv: Codice,Descrizione,Unità di misura,IVA,Prezzo di vendita;CZ24,Cauzione cassa 24,PZ,N1,"4,20"
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
see Salvato
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: CZ24
fill-cell 2 Quantità: 10
cell 1 IVA: N3.5
cell 2 IVA: N1

# Another customer, and back
fill Cliente: C00001
cell 1 IVA: 10
cell 2 IVA: N1
fill Cliente: C00002
cell 1 IVA: N3.5
cell 2 IVA: N1
keys F9 Return Return Escape
see Confermato

# A copy, and what comes back
keys Ctrl+D
fill Cliente: C00001
cell 2 IVA: N1
keys Escape
press Abbandona
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: CZ24
fill-cell 1 Quantità: 4
cell 1 IVA: N1
keys Ctrl+S
see Salvato
close
choose Contabilità > Stampa dei registri IVA
pick Registro: V1 Fatture di vendita
press Stampa
press Avvia
printed N1 | Escluso art. 15 | 42,00
