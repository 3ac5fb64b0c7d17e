# A physical inventory from the count sheet to the corrected stock, which the other prints then show.
today 31/03/2026
begin in moved
choose Magazzino > Inventario fisico
press Stampa
press Avvia
printed 2 | TAZ | Tazzine | 43,00
close
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
type 5
keys Ctrl+G
fill Riga: 4
see Questa riga non c'è
fill Riga: 3
press Vai
type 12*5
keys Return
see Scrivi un numero
type 60
keys Up
type 40
picture inventory-counts
keys Ctrl+S
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Avvia
see Articoli con differenze: 2
picture inventory-question
press Registra
see Articoli rettificati: 2
keys Return
printed TAZ | 43,00 | 40,00 | -3,00
not printed ZUC
close

# What was registered is no count any more; a typed 0 is one
pick Nei conteggi proponi la giacenza: No
press Conteggi
cell 2 Contato:
fill-cell 3 Contato: 0
picture inventory-counts-blank
keys Ctrl+S
pick Registra le rettifiche: No
press Stampa
press Avvia
printed ZUC | 60,00 | 0,00 | -60,00
not printed TAZ
close
close
choose Magazzino > Situazione di magazzini e depositi
pick Con i valori: Sì
press Stampa
press Avvia
printed Magazzino 01 | 40,00 | 40,00
printed Valore totale | 1.692,00
close
pick Situazione: Per deposito
press Stampa
press Avvia
printed MAC | 01 Sede | 5,00 | 420,00
close
close
choose Magazzino > Giornale di magazzino
press Stampa
press Avvia
printed 31/03/2026 | RETS | TAZ | 3,00
close
close
choose Magazzino > Elenco dei movimenti
press Stampa
press Avvia
printed TAZ | 3,00 | 9,60 | 28,80
close
close
quit
