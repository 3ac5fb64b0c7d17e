# The warehouse of a logistics provider has shipped an order: its file fills the delivery note that is being written.
today 31/03/2026
begin in counter
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017
quit
start again COUNTER
# Two articles have the code that the file names: the order's is meant
choose Magazzino > Articoli
open MAC
press Modifica
press Altri dati
fill Codice alternativo: T1
keys Ctrl+S
close
open TAZ
press Modifica
fill Codice a barre: 8001234500028
press Altri dati
fill Codice alternativo: T1
keys Ctrl+S
close
close

make file shipped.txt: 1|0000000001|8001234500028|0000000020|00123;1|1|T1|40|00456;2|1|X9|1|00456;3|S1;1|1|T1|12,5
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
file ~/shipped.txt
choose Vendite > Spedizione da un file…
printed Righe entrate nel documento: 2. Non entrate: 2.
printed Codice Articolo X9 non trovato! riga 3
printed Matricola in eccesso riga 4
printed Riga 2: spediti 40 pezzi, da evadere ce n'erano 30.
picture of page shipment-journal
close
cell 2 Quantità: 20
cell 3 Quantità: 30
picture shipment

# The same file again: everything that was open is in the document
file ~/shipped.txt
choose Vendite > Spedizione da un file…
printed Righe entrate nel documento: 0. Non entrate: 4.
close
cell 3 Quantità: 30
press Destinazione e trasporto
field Colli: 2
keys F9 Return Return Escape
see Da fatturare
close
close

# Goods have left for an order that nobody has confirmed
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys Ctrl+S
close
close
make file early.txt: 1|2|T1|0|00789;1|2|T1;1|2|T1|4
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
file ~/early.txt
choose Vendite > Spedizione da un file…
printed Righe entrate nel documento: 1. Non entrate: 2.
printed Riga 1: la quantità manca, o è 0.
printed Riga 2: la quantità manca, o è 0.
printed ATTENZIONE: num 2 - L'ordine non è ancora confermato.
close
cell 2 Quantità: 4
press Destinazione e trasporto
field Colli: 1
keys Ctrl+S
close
close

# Two orders leave together, and the rest of the first one behind the second: the note has the first one's terms
choose Magazzino > Articoli
open MAC
press Modifica
press Altri dati
fill Codice alternativo: M1
keys Ctrl+S
close
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: BB30
fill Sconto: 7
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 2
keys F9 Return Return Escape
close
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
close
close
make file both.txt: 1|3|T1|5|00AAA;1|4|M1|1|00AAA;1|3|M1|2|00BBB
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
file ~/both.txt
choose Vendite > Spedizione da un file…
printed Righe entrate nel documento: 3. Non entrate: 0.
close
field Sconto: 7
field Pagamento: BB30
cell 3 Articolo: MAC
cell 3 Quantità: 2
keys Ctrl+S
quit
