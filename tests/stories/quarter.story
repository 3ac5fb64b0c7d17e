# A bookkeeper's last quarter, with every figure worked out by hand: payments in part, a deposit, a credit note for two
# invoices, an unpaid receipt, a lawyer's fee, VAT, and the year's end.
today 31/10/2026
begin in counter
steps close
    choose Archivi > Chiudi tutte le finestre
steps money
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Data: #
steps bill from
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+2
    fill Data: 20/10/2026
    fill Causale: FA
    fill Cliente/fornitore: #
steps schedule
    choose Contabilità > Scadenzari e partite
    pick Prospetto: #
    press Stampa
    press Avvia
steps final register
    pick Registro: #
    fill Data dal: 01/01/2026
    fill al: 31/12/2026
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra
    press Chiudi
steps settle
    choose Contabilità > Liquidazione IVA periodica
    fill Liquida fino al: #
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra

choose Archivi > Percipienti
keys Ctrl+N
fill Codice: P1
fill Fornitore: F00004
fill Causale: PROF
keys Ctrl+S
see Salvat
do close

# ---- October. Two machines for each: 463,60, that of the bar in two receipts
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 10/10/2026
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
field Totale: 463,60
keys F9 Return Return
printed 30/11/2026 | 231,80
printed 31/12/2026 | 231,80
keys Escape
keys Ctrl+N
fill Data: 12/10/2026
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Fattura 2
do close

# The hotel pays 200 of it, and 300 for what it orders
do money: 20/10/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
cell 1 Avere: 463,60
fill-cell 1 Dare: 200
fill-cell 1 Avere: 200
keys Ctrl+S
see Salvato
do close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 22/10/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
press Spese e acconti
fill Caparra: 300
field Totale: 1.098,00
keys F9 Return Escape
do close
do money: 23/10/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita:
fill-cell 1 Dare: 300
fill-cell 1 Avere: 300
keys Ctrl+S
press Continua
see Salvato
do close

# The lawyer: 1.000, of which 200 are for the tax office. The garage forgives 10
do bill from: F00004
fill Documento n.: 12
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return
field Ritenuta: 200,00
keys Ctrl+S
see Salvato
do close
do bill from: F00005
fill Documento n.: 7
fill-cell 1 Conto: 31.02.005
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
do close
do money: 30/10/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Dare: 1.020,00
keys Ctrl+S
keys Return Ctrl+S
see Salvato
do close
do money: 30/10/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00005
cell 1 Dare: 610,00
fill-cell 1 Avere: 600
fill-cell 2 Conto avere: 41.01.001
cell 2 Avere: 10,00
keys Ctrl+S
see Salvato
do close

do schedule: Scadenzario clienti
printed Totale Bar Aurora | 463,60 | 463,60
printed Totale Hotel Gabbiano | 263,60 | 263,60
printed Totale generale | 263,60 | 463,60 | 727,20
do close
do schedule: Scadenzario fornitori
see Nessun dato
keys Return
do close
do schedule: Solleciti
printed Totale | 263,60
do close
quit

# ---- November. The VAT of October is settled: 330,00 of purchases less 167,20 of sales
today 30/11/2026
start again COUNTER
do settle: 31/10/2026
printed Credito da riportare | 162,80
do close

do money: 16/11/2026
fill Causale: GIRO
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 24.02.001
cell 1 Partita: 2612
cell 1 Dare: 200,00
keys Ctrl+S
see Salvato
do close

# Cups for 274,50. Then both machines come back: 463,60 against what is left of two invoices
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 05/11/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
field Totale: 274,50
keys F9
open Altra merce
keys Return Return Escape
keys Ctrl+N
fill Tipo: NC
fill Data: 10/11/2026
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
field Totale: 463,60
keys F9 Return Return Escape
do close
do money: 12/11/2026
fill Causale: COMP
fill-cell 1 Conto dare: C00002
fill-cell 1 Conto avere: #
fill-cell 1 Partita: 261/NC
cell 1 Dare: 463,60
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: C00002
fill-cell 2 Partita: 262
cell 2 Avere: 263,60
fill-cell 3 Conto dare: #
fill-cell 3 Conto avere: C00002
fill-cell 3 Partita: 263
cell 3 Avere: 200,00
keys Ctrl+S
see Salvato
do close

# The bar pays 100 without saying for what: the bank isn't to collect that again
do money: 20/11/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita:
fill-cell 1 Dare: 100
fill-cell 1 Avere: 100
keys Ctrl+S
press Continua
see Salvato
do close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
see Effetto nr. 1, Bar Aurora: 231,80, da incassare 131,80
not see Effetto nr. 2
press Lasciali fuori
press Avvia
printed Totale degli effetti: 1 | 231,80
keys Return
do close
choose Vendite > Effetti
open 30/11/2026
press Modifica
fill-cell 1 Rata: 131,80
field Importo: 131,80
keys Ctrl+S
do close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
printed Totale degli effetti: 1 | 131,80
keys Return
do close
quit

# ---- December. The first receipt comes back, and the bank wants 5 for that
today 15/12/2026
start again COUNTER
do money: 30/11/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 131,80
fill-cell 1 Avere: 131,80
keys Ctrl+S
see Salvato
do close
do money: 10/12/2026
fill Causale: INSO
fill-cell 1 Conto dare: C00001
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 136,80
fill-cell 1 Avere: 136,80
keys Ctrl+S
see Salvato
do close
choose Vendite > Effetti
open 30/11/2026
press Insoluto
press Segna insoluto
do close
do schedule: Solleciti
printed Totale | 136,80
do close
do schedule: Scadenzario clienti
printed In acconto | -100,00 | -100,00
printed Totale Bar Aurora | 136,80 | 231,80 | 368,60
printed Totale Hotel Gabbiano | 74,50 | 74,50
do close
do schedule: Estratto conto clienti
printed Saldo Totale | 368,60
do close

# The ordered cups: 1.098,00, of which 300 were paid in October. The rest comes with that of invoice 3
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 15/12/2026
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
field Totale: 1.098,00
keys F9 Return Return Escape
see Ha già 300,00 in acconto. Se è per la partita 264
do close
do schedule: Scadenzario clienti
printed Totale Hotel Gabbiano | 872,50 | 872,50
do close
do money: 15/12/2026
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 263
cell 1 Avere: 74,50
fill-cell 2 Conto avere: C00002
fill-cell 2 Partita: 264
cell 2 Avere: 798,00
fill-cell 1 Dare: 872,50
keys Ctrl+S
see Salvato
do close
do schedule: Scadenzario clienti
not printed Hotel Gabbiano
do close
quit

# ---- January. Both months are settled: 196,90 in favour, then 1,10 to pay
today 04/01/2027
start again COUNTER
do money: 31/12/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 231,80
fill-cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
do money: 04/01/2027
fill Causale: INC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita:
fill-cell 1 Dare: 50
fill-cell 1 Avere: 50
keys Ctrl+S
press Continua
press Salva così
see Salvato
do close
do settle: 30/11/2026
printed Credito da riportare | 196,90
do close
do settle: 31/12/2026
printed IVA da versare | 1,10
keys Return
do close
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see ora contano in quello: 1
keys Return
do schedule: Scadenzario clienti
printed Totale Bar Aurora | 136,80 | 136,80
printed In acconto | -300,00 | -300,00
printed Totale generale | 136,80 | 0,00 | 136,80
do close

# Its books are printed for good, and it is closed
choose Archivi > Cambia esercizio
choose Contabilità > Stampa dei registri IVA
do final register: A1 Fatture di acquisto
do final register: AE Acquisti intra UE
do final register: C1 Corrispettivi
do final register: C2 Corrispettivi ventilati
do final register: V1 Fatture di vendita
do final register: VI Integrazioni e autofatture
do close
choose Contabilità > Liquidazione IVA annuale
pick Stampa definitiva, che chiude l'anno IVA: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
see L'anno IVA 2026 è chiuso
press OK
do close
choose Contabilità > Libro giornale
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
do close
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
do close
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
do close
choose Magazzino > Rimanenze finali
field Anno: 2026
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
keys Return
do close
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 5
keys Return
do close
choose Magazzino > Consolidamento delle giacenze
press Consolida
press Avvia
keys Return
do close
choose Archivi > Cambia esercizio
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
keys Return
do schedule: Scadenzario clienti
printed Totale Bar Aurora | 136,80 | 136,80
printed Totale generale | 136,80 | 0,00 | 136,80
do close
choose Contabilità > Prima nota
open Apertura
cell 1 Dare: 236,80
cell 2 Avere: 100,00
cell 3 Dare: 300,00
cell 4 Avere: 300,00
field Totale dare: 946,10
field Totale avere: 946,10
