# January's journal is printed for good before last year is closed, so the openings are an entry of February. They count from the year's first day all the same: the balance at the end of January stays what it was.
today 31/12/2026
begin in emilia
steps transfer on
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Data: #
    fill Causale: GIRO
steps final register
    pick Registro: #
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra
    press Chiudi
steps final books
    choose Contabilità > Stampa dei registri IVA
    do final register: A1 Fatture di acquisto
    do final register: AE Acquisti intra UE
    do final register: C1 Corrispettivi
    do final register: C2 Corrispettivi ventilati
    do final register: V1 Fatture di vendita
    do final register: VI Integrazioni e autofatture
    close
    choose Contabilità > Libro giornale
    pick Stampa definitiva: Sì
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Registra
    choose Archivi > Chiudi tutte le finestre
steps balance of January
    choose Contabilità > Bilancio di verifica
    pick Saldi: Fino a una data
    fill al: 31/01/2027
    press Stampa
    press Avvia
    printed Banca | 10.000,00 | 100,00 | 9.900,00
    printed Capitale sociale | 10.000,00
    choose Archivi > Chiudi tutte le finestre
do transfer on: 02/01/2026
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 20.01.001
fill-cell 1 Dare: 10000
keys Ctrl+S
see Salvato
quit

today 12/02/2027
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
do final books
choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press OK
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
pick Stampa definitiva, che chiude l'anno IVA: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press OK
choose Archivi > Cambia esercizio
do transfer on: 10/01/2027
fill-cell 1 Conto dare: 31.03.004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Dare: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do final books
do balance of January

choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
keys Return
do balance of January
choose Contabilità > Partitari
fill Conto da: 14.01.001
fill a: 14.01.001
fill al: 31/01/2027
press Stampa
press Avvia
printed Apertura | 10.000,00 | 10.000,00
printed 10/01/2027 | 100,00 | 9.900,00
close
fill Data dal: 05/01/2027
fill al: 28/02/2027
press Stampa
press Avvia
printed Saldo precedente | 10.000,00
printed Totale 14.01.001 | 0,00 | 100,00 | 9.900,00
