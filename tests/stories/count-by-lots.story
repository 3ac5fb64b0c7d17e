# Helmets are counted lot by lot into a spreadsheet. The inventory corrects each lot by that: it only added them up, so that what was sold
# long ago was still to be had, and the last ones of another lot couldn't be sold.
steps shut
    choose Archivi > Chiudi tutte le finestre
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#
    press Importa
steps counted
    do take in: conta.csv
    press Continua
    press Avvia
    see Errori: 0, Warning: 0
    keys Return
    do shut
steps correct the stock
    choose Magazzino > Inventario fisico
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
    press Registra
    see Articoli rettificati: 1.
    keys Return
today 07/01/2026
begin in preset
make file articoli.txt: Codice|Descrizione|Gestione lotti|Prezzo di vendita;ELMO|Elmetto|Sì|14;TUTA|Tuta|No|20
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Errori: 0
keys Return
do shut
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
make file giacenze.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;ELMO|L28|31/12/2028|12|7;ELMO|L29|30/06/2029|30|7;TUTA|||50|10
do take in: giacenze.txt
press Avvia
see Errori: 0
keys Return
do shut
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: RETS
fill-cell 1 Articolo: TUTA
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do shut

# As many as in the books, but of other lots
make file conta.csv: Articolo|Lotto|Quantità;ELMO|L28|10;ELMO|L29|32
do counted
do correct the stock
picture count-by-lots
printed ELMO | Elmetto | 07/01/2026 | 42,00 | 42,00
printed Lotto L28 | 07/01/2026 | 12,00 | 10,00 | -2,00
printed Lotto L29 | 07/01/2026 | 30,00 | 32,00 | 2,00
do shut
choose Magazzino > Lotti
see L28 31/12/2028 10
see L29 30/06/2029 32
do shut

# Three are missing, one lot is gone, and there is another that nobody has loaded
make file conta.csv: Articolo|Lotto|Scadenza|Quantità;ELMO|L29||34;ELMO|L30|31/12/2030|5
do take in: conta.csv
press Continua
press Avvia
see Errori: 0, Warning: 1
keys Return
written *conta.msg: Lotto: L30
do shut
do correct the stock
printed ELMO | Elmetto | 07/01/2026 | 42,00 | 39,00 | -3,00
do shut
choose Magazzino > Lotti
see L28 31/12/2028 0
see L29 30/06/2029 34
see L30 31/12/2030 5
do shut
choose Magazzino > Movimenti di magazzino
keys End
keys Return
see Rettifica
picture count-by-lots-movement
do shut

# Four are being printed on elsewhere, of which lot nobody has written. What falls short here isn't lost.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: LAV
fill-cell 1 Articolo: ELMO
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato
do shut
make file conta.csv: Articolo|Lotto|Quantità;ELMO|L29|29;ELMO|L30|5
do counted
do correct the stock
printed ELMO | Elmetto | 07/01/2026 | 35,00 | 34,00 | -1,00
do shut
choose Magazzino > Lotti
see L29 30/06/2029 33
see L30 31/12/2030 5
do shut

# Whoever names some lots and not others, or the lot of what has none, hears of it
make file conta.csv: Articolo|Lotto|Quantità;ELMO|L29|30;ELMO||4;TUTA|X|49
do take in: conta.csv
press Continua
press Avvia
see Schede importate: 1, Errori: 1, Warning: 1
