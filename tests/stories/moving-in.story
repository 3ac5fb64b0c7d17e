# A firm moves in: its customers, articles and prices come from a spreadsheet, some lines wrong. A customer's order becomes
# goods, an invoice and a file. The archive is lost and comes back, the year is closed, and the books leave as files. What
# the customer owes and what lies in stock is the same at each step.

# Its sales are revenue, and later the year's result.
steps check the books
    choose Contabilità > Bilancio di verifica
    press Stampa
    press Avvia
    printed Clienti | 62,59
    printed IVA sulle vendite | 11,29
    printed # | 51,30
    printed Totale generale | 62,59
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Stampe > Giacenze e valorizzazione
    press Stampa
    press Avvia
    printed A0001 | 47,00
    printed A0500 | 88,00
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Scadenzari e partite
    press Stampa
    press Avvia
    printed 28/02/2026 | 1 | 62,59
    choose Archivi > Chiudi tutte le finestre

steps print the final register
    pick Registro: #
    fill Data dal: 01/01/2026
    fill al: 31/12/2026
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra
    press Chiudi

today 12/01/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
fill Indirizzo: Via Roma 8
fill Località: Reggio Emilia
fill CAP: 42121
fill Provincia: RE
fill Partita IVA: 09142700351
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: TRASLOCO
press Avanti
press Avanti
press Avanti
press Conferma

make file clienti.txt: Codice|Ragione sociale|Partita IVA|Località|Pagamento|Riferimento interno|Codice alternativo|Riferimento 3|Indirizzo|CAP;C00199|"Trattoria ""Da Gino"""||Parma|BB45;C00198;C00200|Bar Centrale||Reggio Emilia|BB30|8098765000013|NAI|8098765000020|Via Emilia 12|42121
add lines clienti.txt 197: C0#|Bar #||Reggio Emilia|BB30
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.txt
press Importa
press Avvia
see Schede importate: 198, Errori: 2
press Chiudi
written *clienti.err: Questo codice non è in tabella.
written *clienti.err: Questo campo è obbligatorio.
change file *clienti.err: BB45 => BB30
change file *clienti.err: C00198 => C00198|Osteria Ponte
file *clienti.err
press Importa
press Avvia
see Schede importate: 2, Errori: 0
keys Return

make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Prezzo|Codice a barre;A0499|Teglia|PZ|23|12,50;A0500|Tazzina "Roma"|PZ|22|2,40|8001234500011
add lines articoli.txt 498: A#|Articolo #|PZ|22|10,00|800000000#
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Schede importate: 499, Errori: 1
press Chiudi
change file *articoli.err: 23 => 22
file *articoli.err
press Importa
press Avvia
see Schede importate: 1, Errori: 0
keys Return
close

choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Bar
keys Ctrl+S
keys Escape
close
make file listino.txt: Listino|Articolo|Prezzo|Valuta;1|A0500|1,90|;1|A0777|3|
add lines listino.txt 498: 1|A#|9,50|
choose Manutenzione > Importa…
pick Archivio: Prezzi dei listini
file ~/listino.txt
press Importa
press Avvia
see Errori: 1
press Chiudi
written *listino.err: A0777
change file *listino.err: A0777 => A0499
file *listino.err
press Importa
press Avvia
see Schede importate: 1, Errori: 0
keys Return
close

choose Archivi > Clienti e fornitori
open Bar Centrale
press Modifica
press Condizioni
fill Listino: 1
keys Ctrl+S
close
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 12/01/2026
fill Causale: ACQ
fill-cell 1 Articolo: A0500
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 1,20
fill-cell 2 Articolo: A0001
fill-cell 2 Quantità: 50
fill-cell 2 Valore unitario: 6
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017
make records ordini.txt: BGM 56 8012345000017, 115 A-4711, 150 20260112;NAI 3 8098765000013, 20 14;NAB 3 8098765000013, 20 14;NAD 3 8098765000020, 20 14;DTM 3 20260120;LIN 82 A0500, 190 000000000012000, 208 000000000001900;LIN 82 A0001, 190 000000000003000, 208 000000000009500;CNT 3 000000000015000, 21 000000000002000
file ~/ordini.txt
choose Ordini > Ordini EDI da un file…
press Avvia
printed Ordini acquisiti: 1. Non acquisiti: 0.
close
choose Ordini > Ordini clienti
open Bar Centrale
field Vostro ordine: A-4711
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre

quit
today 31/01/2026
start again TRASLOCO
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/01/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Fattura
press Trasmetti
see Generato il file
keys Return
choose Archivi > Chiudi tutte le finestre
do check the books: Vendite di merci
choose Manutenzione > Copia di sicurezza
see Copia di sicurezza fatta
keys Return
quit

# ---- The archive is lost
damage TRASLOCO
start again TRASLOCO
see danneggiato
press OK
file ~/.local/share/norvo/BackUp TRASLOCO/TRASLOCO_6.sqzz | ~/.local/share/norvo/TRASLOCO/TRASLOCO.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see TRASLOCO è di nuovo qui
press Apri
do check the books: Vendite di merci
quit

# ---- The next year
today 20/01/2027
start again TRASLOCO
choose Manutenzione > Apri un nuovo esercizio…
see dal 01/01/2027 al 31/12/2027
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
do check the books: Risultato dell'esercizio precedente
choose Archivi > Cambia esercizio
choose Contabilità > Stampa dei registri IVA
do print the final register: A1 Fatture di acquisto
do print the final register: AE Acquisti intra UE
do print the final register: C1 Corrispettivi
do print the final register: C2 Corrispettivi ventilati
do print the final register: V1 Fatture di vendita
do print the final register: VI Integrazioni e autofatture
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
keys Return
printed IVA da versare | 11,29
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
pick Stampa definitiva, che chiude l'anno IVA: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
see L'anno IVA 2026 è chiuso
press OK
choose Archivi > Chiudi tutte le finestre
do check the books: Vendite di merci
choose Contabilità > Libro giornale
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio civilistico
press Stampa
press Avvia
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
see Articoli registrati nel libro inventario: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
field Anno: 2026
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto
keys Return
printed Rimanenze finali 2026 | 387,60
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 2.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 12/01/2026
press Consolida
press Avvia
see Movimenti consolidati
keys Return
close
do check the books: Vendite di merci
choose Archivi > Cambia esercizio
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
see TRASLOCO-2026
keys Return
do check the books: Utile d'esercizio
choose Manutenzione > Esporta tutti gli archivi…
press Avvia
see Esportazione completata
keys Return
written *QX_Articoli.json: Teglia
written *QX_ClientiFornitori.json: Osteria Ponte
written *QX_PartiteAperte.json: 62.59
do check the books: Utile d'esercizio
quit
