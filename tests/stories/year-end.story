# A year ends: its books are printed for good, and January begins with protocol 1 and last year's VAT credit
today 31/12/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 15/12/2026
keys Return
type FA
keys Return
field Protocollo: 3
type F00005
keys Return
type 400
keys Return Return
type 31.02.005
keys Return
type 1000
keys Return
type 22
keys Return Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Libro giornale
field Data dal: 01/01/2026
picture journal-book-panel
pick Stampa definitiva: Sì
press Stampa
see Mancano, fino al 31/12/2026: A1 Fatture di acquisto
keys Return
close

choose Contabilità > Stampa dei registri IVA
pick Registro: A1 Fatture di acquisto
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: AE Acquisti intra UE
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C1 Corrispettivi
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C2 Corrispettivi ventilati
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: V1 Fatture di vendita
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: VI Integrazioni e autofatture
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
close

choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
keys Return
printed Credito da riportare | 114,21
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

choose Contabilità > Libro giornale
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
picture of page journal-book
printed Totali progressivi | 10.288,05 | 10.288,05
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Apri un nuovo esercizio…
see dal 01/01/2027 al 31/12/2027
picture new-year-panel
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return

# The balance sheet is made in the year that it is about, and this is still its last day
choose Contabilità > Bilancio civilistico
pick Elenca: Le voci con i loro conti
pick Scrivi anche il file XBRL: Sì
picture balance-sheet-panel
file ~/bilancio.xbrl
press Stampa
press Avvia
see anche nel file XBRL
keys Return
picture of page balance-sheet
printed Utile (perdita) dell'esercizio | -272
written bilancio.xbrl: decimals="0">-272</itcc-ci:UtilePerditaEsercizio>
choose Archivi > Cambia esercizio

# Nobody needs the entries of a year whose books are printed
choose Manutenzione > Chiudi l'esercizio precedente…
see restano in una copia dell'archivio
press Procedi
see finisce il 31/12/2026
picture year-closed-early
keys Return
see restano in una copia dell'archivio
press Procedi
press Chiudi adesso
press Avvia
see L'esercizio precedente è chiuso
see BOOKED-2026
keys Return

# Who looks at it goes on in the firm's own archive the next day
file BOOKED-2026/BOOKED-2026.SOLV
choose Archivi > Apri archivio…
picture year-copy
quit
start again
grey Archivi > Cambia esercizio
choose Contabilità > Prima nota
close
quit
today 31/01/2027
start again BOOKED
choose Contabilità > Prima nota
see Apertura dei conti
keys Ctrl+N Ctrl+2
field Data: 01/01/2027
type 08/01/2027
keys Return
type FV
keys Return
field Protocollo: 1
type C00001
keys Return
type 1
keys Return Return
type 40.01.001
keys Return
type 1000
keys Return
type 22
keys Return Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Credito disponibile: 114,21
fill Credito da usare: 114,21
press Stampa
press Avvia
printed IVA da versare | 105,79
choose Archivi > Chiudi tutte le finestre

# The closed year's entries are in its copy: here its books would be empty.
steps refuse last March
    choose #
    fill Data dal: 01/03/2026
    press Stampa
    see L'esercizio di quella data è chiuso
    close
do refuse last March: Contabilità > Elenco di prima nota
do refuse last March: Contabilità > Libro giornale
do refuse last March: Contabilità > Stampa dei registri IVA
