# A firm that began with sales alone wants its accounts here, too: from then on its invoices are in them, or it hears why not.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
click Solo vendite e magazzino
picture modules
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Bar Aurora
fill Partita IVA: 09235810349
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: MAC
fill Descrizione: Macinacaffè
fill Prezzo: 190
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: bar
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni del programma
pick Mostra il menù della contabilità: sì
press Salva
see I documenti di vendita di Emilia Forniture non passano in contabilità
picture ledger-later
press Falli passare
see Le impostazioni sono state salvate
keys Escape
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: bar
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Fattura 2
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
press Stampa
press Avvia
printed IVA da versare | 83,60
choose Archivi > Chiudi tutte le finestre
# the first one follows when it is saved again
choose Vendite > Documenti di vendita
open 231,80
press Modifica
press Riferimenti
fill Annotazioni: in contabilità
press Salva
press Registra
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
press Stampa
press Avvia
printed IVA da versare | 125,40
choose Archivi > Chiudi tutte le finestre

# a second firm that only sells doesn't take the first one's ledger from the menus
choose Manutenzione > Configurazione guidata…
press Avanti
fill Ragione sociale: Bianchi Impianti
press Avanti
click Solo vendite e magazzino
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
press Conferma
choose Manutenzione > Aziende
row 1: Bianchi Impianti
close
choose Contabilità > Prima nota
