# March 2026 at Emilia Forniture, from the wizard to the month's closing figures, by keys alone.
today 31/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture Srl
fill Indirizzo: Via Roma 8
fill Località: Reggio Emilia
fill CAP: 42121
fill Provincia: RE
fill Partita IVA: 09142700351
fill Codice fiscale: 09142700351
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
pick Liquidazione: Mensile
press Avanti
press Conferma

# ---- The firm's bank, its customers and suppliers
choose Archivi > Banche
keys Ctrl+N
fill Codice: B00001
fill Banca: Banca Emiliana
fill ABI: 09871
fill CAB: 12700
keys Ctrl+S Escape
choose Archivi > Banche dell'azienda
keys Ctrl+N
type BANCA
keys Tab
type Banca Emiliana
keys Tab
type B00001
keys Tab
type 000000004521
keys Tab Tab
type 04
keys Tab
field IBAN: IT04W0987112700000000004521
fill Codice SIA: a1234
field Codice SIA: A1234
keys Ctrl+S Escape

choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C00001
fill Ragione sociale: Bar Aurora
fill Partita IVA: 09235810349
press Condizioni
fill Pagamento: RB3060
pick Addebito spese: No
fill Nostra banca: BANCA
pick Raggruppa DdT: Sì
press Nuovo IBAN
type IT24H0987202600000000031870
keys Tab
fill Banca: Cassa Padana
keys Return
keys Ctrl+S
see Salvato
fill Codice: C00002
fill Ragione sociale: Hotel Gabbiano
fill Partita IVA: 09374020999
press Condizioni
fill Pagamento: BB
pick Addebito spese: No
fill Nostra banca: BANCA
keys Ctrl+S
see Salvato
fill Codice: C00003
fill Ragione sociale: Comune di Valfonda
fill Indirizzo: Piazza Grande 1
fill Località: Valfonda
fill CAP: 42030
fill Provincia: RE
fill Partita IVA: 09681250354
fill Codice fiscale: 09681250354
fill Codice ufficio: UF7K2Q
press Condizioni
fill Pagamento: BB30
pick Addebito spese: No
fill Nostra banca: BANCA
keys Ctrl+S
see Salvato
fill Codice: F00004
fill Ragione sociale: Ingrosso Padano
fill Partita IVA: 09418630365
press Condizioni
fill Pagamento: BB30FM
keys Ctrl+S
see Salvato
fill Codice: F00005
fill Ragione sociale: Officina Belli
fill Partita IVA: 09527140207
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
see Salvato
keys Escape
choose Archivi > Chiudi tutte le finestre

# ---- 2 March: the articles, whose boxes hold four, and what is on the shelves
choose Manutenzione > Impostazioni dell'azienda
press Documenti
pick Calcola peso e colli: Sì
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
steps save with a weight of
    fill Seconda unità: CF
    fill Che contiene: 4
    press Altri dati
    fill Peso: #
    keys Ctrl+S
steps put into lot
    press Lotti…
    type #
    keys Return Ctrl+S
choose Magazzino > Articoli
keys Ctrl+N
type mac
keys Return
type Macinacaffè
keys Return
type pz
keys Return
type 190
keys Return
do save with a weight of: 3,5
see Salvato MAC
type taz
keys Return
type Tazzine
keys Return
type pz
keys Return
type 22,50
keys Return
do save with a weight of: 0,25
see Salvato TAZ
type zuc
keys Return
type Zucchero
keys Return
type pz
keys Return
type 26
keys Return
fill IVA: 10
pick Gestione lotti: Sì
do save with a weight of: 1
see Salvato ZUC
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
type 02/03/2026
keys Return
type iniz
keys Return Return Return
type-rows 1: mac | 6 | 80
type-rows 1: taz | 40 | 9
type-rows 1: zuc | 20 | 14
to-cell 3 Quantità
do put into lot: Z1
keys Ctrl+S Escape
choose Magazzino > Articoli
row 1: MAC 6
row 2: TAZ 40
row 3: ZUC 20
choose Archivi > Chiudi tutte le finestre

# ---- 3 and 5 March: an order to the wholesaler, who delivers all but the grinders
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: ing
fill Data: 03/03/2026
to-cell 1 Articolo
# a Return too many; and Return stops at a price that nobody has agreed yet
keys Return
type-rows 1: mac | 4 | 90
type-rows 1: taz | 60 | 10
type-rows 1: zuc | 80 | 15
field Totale: 2.491,20
keys F9 Return Escape
see Confermato
cell 1 In ordine: 4
to-cell 2 Quantità
field In ordine: 60
to-cell 3 Quantità
field In ordine: 80
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Da ordine n.: 1
to-cell 1 Articolo
keys Ctrl+E
to-cell 2 Quantità
do put into lot: Z2
keys Ctrl+S
see Salvato
choose Magazzino > Articoli
row 1: MAC 6
row 2: TAZ 100
row 3: ZUC 100
open MAC
field In ordine: 4
close
open TAZ
field In ordine: 0
close
open ZUC
field In ordine: 0
close
choose Archivi > Chiudi tutte le finestre

# ---- 6 March: the garage's invoice, whose VAT is deductible in part
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 06/03/2026
keys Return
type FA
keys Return
field Registro: A1
field Protocollo: 1
type F00005
keys Return
type 88
keys Return
keys Return
type 31.02.005
keys Return
type 312,40
keys Return
type 22D4
keys Return
cell 1 IVA: 68,73
field Totale: 381,13
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# ---- 9 and 10 March: the bar orders, and gets a part
choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 09/03/2026
fill Cliente: bar
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
fill-cell 1 Sconto: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 30
field Totale: 2.093,25
keys F9 Return Escape
see Confermato
cell 1 Impegnato: 50
to-cell 2 Quantità
field Impegnato: 30
close
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Da ordine n.: 1
fill-cell 1 Quantità: 30
keys Shift+F3
press Destinazione e trasporto
field Colli: 16
field Peso: 37,5
press Righe
keys F9 Return Return Escape
see DdT 1 · Bar Aurora
close
choose Magazzino > Articoli
row 1: MAC 6
row 2: TAZ 70
row 3: ZUC 70
open MAC
field Impegnato: 0
close
open TAZ
field Impegnato: 20
close
open ZUC
field Impegnato: 0
close
choose Archivi > Chiudi tutte le finestre

# ---- 12 to 17 March: the hotel buys, pays, and gives a grinder back
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: hot
fill Tipo: FT
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Sconto: 10+5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 12
fill-cell 2 Sconto: 10+5
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 10
fill-cell 3 Sconto: 5
cell 1 Importo: 649,80
cell 2 Importo: 230,85
cell 3 Importo: 247,00
press Spese e acconti
fill Trasporto: 15
press Righe
to-cell 3 Quantità
keys Shift+F3
field Totale: 1.364,39
picture invoice-card
keys F9 Return Return
printed IVA 22% | 895,65 | 197,04
printed IVA 10% | 247,00 | 24,70
picture of page invoice-print
keys Escape
see Fattura 1 · Hotel Gabbiano
close
choose Magazzino > Articoli
row 1: MAC 2
row 2: TAZ 58
row 3: ZUC 60
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
type 16/03/2026
keys Return
type INC
keys Return
type C00002
keys Return
cell 1 Dare: 1.364,39
cell 1 Avere: 1.364,39
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: hot
fill Tipo: NC
fill Data: 17/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Sconto: 10+5
field Totale: 198,19
keys F9 Return Return Escape
see Nota di credito 1/NC
close
choose Magazzino > Articoli
row 1: MAC 3
row 2: TAZ 58
row 3: ZUC 60
choose Archivi > Chiudi tutte le finestre

# ---- 19 March: an electronic invoice to the town hall, with split payment
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: com
fill Tipo: FT
fill Data: 19/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Cliente
fill Causale contabile: FVSP
press Riferimenti
fill Vostro ordine: DET-41
fill Tracciabilità: CIG:Z1A2B3C4D5
field Totale: 695,40
keys F9 Return Return Escape
see Fattura 2 · Comune di Valfonda
press Fattura elettronica
see IT09142700351_00001.xml
keys Return
written IT09142700351_00001.xml: <FormatoTrasmissione>FPA12<
written IT*.xml: <CodiceDestinatario>UF7K2Q<
written IT*.xml: <TipoDocumento>TD01<
written IT*.xml: <IdDocumento>DET-41<
written IT*.xml: <CodiceCIG>Z1A2B3C4D5<
written IT*.xml: <ImponibileImporto>570.00<
written IT*.xml: <Imposta>125.40<
written IT*.xml: <EsigibilitaIVA>S<
written IT*.xml: <ImportoTotaleDocumento>695.40<
written IT*.xml: <ModalitaPagamento>MP05<
written IT*.xml: <ImportoPagamento>570.00<
written IT*.xml: <DataScadenzaPagamento>2026-04-19<
written IT*.xml: <IBAN>IT04W0987112700000000004521<
close
choose Magazzino > Articoli
row 1: MAC
open MAC
field Giacenza: 0
close
row 2: TAZ 58
row 3: ZUC 60
choose Archivi > Chiudi tutte le finestre

# ---- 23 and 24 March: more cups for the bar; the grinders arrive
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 23/03/2026
fill Da ordine n.: 1
cell 1 Quantità: 20
fill-cell 1 Quantità: 15
keys F9 Return Return Escape
see DdT 2 · Bar Aurora
close
choose Magazzino > Articoli
row 1: MAC
open MAC
field Giacenza: 0
close
row 2: TAZ 43
row 3: ZUC 60
open MAC
field Impegnato: 0
close
open TAZ
field Impegnato: 5
close
open ZUC
field Impegnato: 0
close
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 24/03/2026
fill Da ordine n.: 1
cell 1 Quantità: 4
cell 2 Articolo:
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 1: Ingrosso 2.491,20 Evaso
not see Evaso in parte
choose Ordini > Ordini clienti
row 1: Aurora 2.093,25 Evaso in parte
open Bar Aurora
cell 1 Impegnato: 5
close
choose Magazzino > Articoli
row 1: MAC 4
row 2: TAZ 43
row 3: ZUC 60
choose Archivi > Chiudi tutte le finestre

# ---- 25 and 27 March: the wholesaler's invoice, paid in part
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 25/03/2026
keys Return
type FA
keys Return
field Protocollo: 2
type F00004
keys Return
type 214
keys Return
type 25/03/2026
keys Return
type-rows 1: 30.01.001 | 960 | 22
type-rows 1: 30.01.001 | 1200 | 10
cell 1 IVA: 211,20
cell 2 IVA: 120,00
field Totale: 2.491,20
keys Ctrl+S
see Salvato
keys Ctrl+1
type 27/03/2026
keys Return
type PAG
keys Return
type F00004
keys Return
cell 1 Dare: 2.491,20
keys Return Return
type 1000
keys Return
type 1000
keys Return
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# ---- 31 March: the bar's delivery notes become one invoice, and its bills go to the bank
choose Vendite > Fatturazione differita e stampa in serie
field Tipo di fattura: FT
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1, fino alla n. 3. Documenti di trasporto fatturati: 2.
keys Return
printed DdT nr. 1 del 10/03/26
printed DdT nr. 2 del 23/03/26
printed IVA 22% | 911,25 | 200,48
printed IVA 10% | 780,00 | 78,00
printed 30/04/2026 | 984,87
printed 31/05/2026 | 984,86
printed Totale | 1.969,73 €
keys Escape
press Stampa
see Non c'è nessun documento di trasporto da fatturare
keys Return
choose Magazzino > Articoli
row 1: MAC 4
row 2: TAZ 43
row 3: ZUC 60
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
field Nostra banca: BANCA
pick A capo dopo ogni record: Sì
file ~/riba.txt
press Stampa
press Avvia
see riba.txt. Vuoi segnare come definitivi gli effetti inviati alla banca?
press Segna
printed Totale degli effetti: 2 | 1.969,73
written lines riba.txt: 16
written riba.txt: 300426300000000000098487-0987112700000000004521
written riba.txt: 310526300000000000098486-
written riba.txt: 00000020000000001969730000000000000000000016
close
choose Archivi > Chiudi tutte le finestre

# ---- The month's end
choose Contabilità > Elenco di prima nota
press Stampa
press Avvia
printed Officina Belli | 381,13
printed Spese auto | 22D4 | 353,64
printed IVA sugli acquisti | 27,49
printed Hotel Gabbiano | 1.364,39
printed Vendite di merci | 22 | 880,65
printed Vendite di merci | 10 | 247,00
printed Rimborso trasporti | 15,00
printed IVA sulle vendite | 221,74
printed Banca | Incasso | 1.364,39
printed Hotel Gabbiano | -198,19
printed Vendite di merci | -162,45
printed IVA sulle vendite | -35,74
printed Comune di Valfonda | 570,00
printed IVA in scissione dei pagamenti | 125,40
printed IVA sulle vendite | 125,40
printed Ingrosso Padano | 2.491,20
printed Ingrosso Padano | Pagamento | 1.000,00
printed Bar Aurora | 1.969,73
printed Totale | 9.068,05 | 9.068,05
close
close

# A balance on the credit side is negative
choose Contabilità > Partitari
press Stampa
press Avvia
printed Totale 31.02.005 | 353,64 | 353,64
printed Totale 12.01.001 | 358,69 | 358,69
printed Totale 12.01.003 | 125,40 | 125,40
printed Totale 14.01.001 | 1.364,39 | 1.000,00 | 364,39
printed Totale 24.01.001 | -589,88
printed Totale 40.01.001 | -3.226,45
printed Totale 40.02.002 | -15,00
printed Totale C00002 | -198,19
printed Totale C00003 | 570,00 | 570,00
printed Totale F00004 | 1.000,00 | 2.491,20 | -1.491,20
printed Totale F00005 | -381,13
close
close

choose Contabilità > Stampa dei registri IVA
press Stampa
press Avvia
printed 10 | 1.200,00 | 120,00
printed 22 | 960,00 | 211,20
printed 22D4 | 312,40 | 27,49 | 41,24
printed Totale | 2.472,40 | 358,69 | 41,24
press Chiudi
pick Registro: V1 Fatture di vendita
press Stampa
press Avvia
printed 10 | 1.027,00 | 102,70
printed 22 | 1.644,45 | 361,78
printed 22 | Scissione dei pagamenti | 570,00 | 125,40
printed Totale | 3.241,45 | 589,88
press Chiudi
close

choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/03/2026
press Stampa
press Avvia
printed IVA esigibile | 464,48
printed IVA detratta | 358,69
printed IVA da versare | 105,79
close
close

choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Clienti | 2.341,54
printed Banca | 364,39
printed IVA sugli acquisti | 358,69
printed IVA in scissione dei pagamenti | 125,40
printed Acquisti di merci | 2.160,00
printed Spese auto | 353,64
printed Fornitori | 1.872,33
printed IVA sulle vendite | 589,88
printed Vendite di merci | 3.226,45
printed Rimborso trasporti | 15,00
printed Totale generale | 5.703,66 | 5.703,66
not printed Sbilancio
close
close

choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 30/04/2026 | 3 | 984,87
printed 31/05/2026 | 3 | 984,86
printed 17/03/2026 | 1/NC | -198,19
printed 19/04/2026 | 2 | 570,00
printed Totale generale | -198,19 | 2.539,73 | 2.341,54
close
pick Prospetto: Scadenzario fornitori
press Stampa
press Avvia
printed 30/04/2026 | 214 | 1.491,20
printed 06/04/2026 | 88 | 381,13
printed Totale generale | 1.872,33
close
close

choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
fill Giacenze al: 31/03/2026
press Stampa
press Avvia
printed MAC | 4,00 | 84,00 | 336,00 | 90,00 | 360,00
printed TAZ | 43,00 | 9,60 | 412,80
printed ZUC | 60,00 | 14,80 | 888,00
printed Totale | 1.636,80 | 1.690,00
close
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed MAC | 4,00 | 360,00 | 360,00
printed TAZ | 43,00 | 430,00 | 390,00
printed ZUC | 60,00 | 900,00 | 880,00
printed Totale | 1.690,00 | 1.630,00
close
close

choose Magazzino > Lotti
row 1: ZUC Z1 0
row 2: ZUC Z2 60
close

# ---- The program's own checks find nothing
choose Magazzino > Verifica delle giacenze
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
close
choose Ordini > Verifica degli ordini
press Verifica
press Avvia
printed Nessuna differenza.
choose Archivi > Chiudi tutte le finestre

# ---- Nothing is dead
walk Archivi
walk Contabilità
walk Vendite
walk Ordini
walk Magazzino
walk Manutenzione
quit
