# A firm moves in while some of its frames are on approval at two opticians. The list of its stock says at whom.
today 02/01/2026
begin in emilia
steps take in
    pick Archivio: #
    file ~/#.txt
    press Importa
    press Avvia
make file Articoli.txt: Codice|Descrizione|Unità di misura|IVA|Prezzo;RB 2140|Montatura 2140|PZ|22|117,10;RB 2141|Montatura 2141|PZ|22|117,10
choose Manutenzione > Importa…
do take in: Articoli
see importate: 2, Errori: 0
keys Return
make file Movimenti di magazzino.txt: Articolo|Deposito|Cliente|Quantità|Valore unitario;RB 2140|01||5|58,55;RB 2140|05|Hotel Gabbiano|3|58,55;RB 2140||C00001|2|58,55;RB 2140|02|C00001|1|58,55
do take in: Movimenti di magazzino
see importate: 3, Errori: 1
see La merce che ha un cliente sta in un deposito presso terzi, come 05.
keys Return
choose Archivi > Chiudi tutte le finestre

# Whoever has delivered an article doesn't have it.
choose Manutenzione > Importa…
make file Movimenti di magazzino.txt: Articolo|Fornitore|Quantità|Valore unitario;RB 2141|F00004|7|58,55
do take in: Movimenti di magazzino
see importate: 1, Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre

# The hotel keeps one of its three.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: RB 2140
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: In prova da lui
keys Return
see Salvat
choose Archivi > Chiudi tutte le finestre

# What he still has, and what is on approval in all
steps print what lies
    choose Magazzino > Situazione di magazzini e depositi
    pick Situazione: Per deposito
    fill Presso: #
    press Stampa
    press Avvia
do print what lies: C00002
picture on-approval
printed 05 Merce presso terzi | 2,00
choose Archivi > Chiudi tutte le finestre
do print what lies:
printed 01 Sede | 5,00
printed 05 Merce presso terzi | 4,00
printed 01 Sede | 7,00
