# In a print's file for a spreadsheet the rows have their titles: an entry its day, an account its name.
today 31/03/2026
begin in moved
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/03/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 88
to-cell 1 Conto
type-rows 1: 31.02.005 | 312,40 | 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
steps print into
    press Stampa
    file ~/#
    keys Alt+N
    pick Tipo di file: Testo con tabulazioni
    press Avvia
choose Contabilità > Elenco di prima nota
do print into: journal.txt
written journal.txt: 10/03/2026 · n. 1 · FA
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partitari
do print into: accounts.txt
written accounts.txt: 31.02.005 Spese auto
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Estratto conto fornitori
do print into: statements.txt
written statements.txt: F00005 Officina Belli
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
do print into: articles.txt
written articles.txt: TAZ · Tazzine
