# Three years of a firm: each one's books are printed and closed, and all that is open goes on to the cent.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 02/01/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 20.01.001
fill-cell 1 Dare: 10.000,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
type zuc
keys Return
type Zucchero
keys Return
type pz
keys Return
type 26
keys Return
fill IVA: 10
keys Ctrl+S
see Salvato ZUC
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/10/2026
fill Causale: ACQ
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 15
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+2
fill Data: 12/10/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 70
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1500
fill-cell 1 Aliquota: 10
field Totale: 1.650,00
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 20/10/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 2670
fill-cell 1 Dare: 1.000,00
fill-cell 1 Avere: 1.000,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 02/11/2026
fill Cliente: C00001
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 60
keys F9 Return Escape
see Ordine 1 · Bar Aurora
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+2
fill Data: 30/11/2026
fill Causale: FAC
fill Cliente/fornitore: F00005
fill Documento n.: 9
fill-cell 1 Conto: 31.02.005
fill-cell 1 Imponibile: 100
fill-cell 1 Aliquota: 22D4
field Totale: 122,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 10/12/2026
fill Da ordine n.: 1
fill Tipo: FT
fill-cell 1 Quantità: 40
field Totale: 1.144,00
keys F9 Return Return
printed 31/01/2027 | 572,00
printed 28/02/2027 | 572,00
keys Escape
see Fattura 1 · Bar Aurora
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+2
fill Data: 15/12/2026
fill Causale: FVC
fill Cliente/fornitore: C00002
fill Documento n.: 2
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
field Totale: 610,00
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 31/12/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 10.01.001
fill-cell 1 Conto avere: 35.01.002
fill-cell 1 Dare: 900,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Totale generale | 13.417,20 | 13.417,20
printed Utile (ricavi meno costi) | 826,80
close
close

# ---- 2027
quit

today 20/03/2027
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
see dal 01/01/2027 al 31/12/2027
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 05/01/2027
fill Causale: GIRO
fill-cell 1 Conto dare: 35.01.001
fill-cell 1 Conto avere: 10.01.001
fill-cell 1 Dare: 900,00
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 28/02/2027
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 1.144,00
fill-cell 1 Avere: 1.144,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Contabilità > Stampa dei registri IVA
pick Registro: A1 Fatture di acquisto
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: AE Acquisti intra UE
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C1 Corrispettivi
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C2 Corrispettivi ventilati
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: V1 Fatture di vendita
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: VI Integrazioni e autofatture
fill Data dal: 01/01/2026
fill al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
keys Return
printed IVA esigibile | 104,00
printed IVA detratta | 150,00
printed Credito da riportare | 46,00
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
printed Totale Attivo | 11.804
printed Totale Passivo | 11.804
printed Utile (perdita) dell'esercizio | 827
picture of page sheet-2026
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
see Articoli registrati nel libro inventario: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
field Anno: 2026
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
printed Rimanenze finali 2026 | 900,00
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 10/12/2026
press Consolida
press Avvia
see Movimenti consolidati: 2.
keys Return
close
choose Archivi > Cambia esercizio
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 10.144,00
printed Clienti | 610,00
printed IVA sugli acquisti | 150,00
printed Rimanenze iniziali | 900,00
printed Capitale sociale | 10.000,00
printed Fornitori | 772,00
printed IVA sulle vendite | 104,00
printed IVA differita | 101,20
printed Totale generale | 11.804,00 | 11.804,00
printed Risultato dell'esercizio precedente | 826,80
close
close
choose Manutenzione > Chiudi l'esercizio precedente…
picture close-2026-panel
press Procedi
press Avvia
see L'esercizio precedente è chiuso
see EMILIA-2026
picture closed-2026
keys Return
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 10.144,00
printed Clienti | 610,00
printed IVA sugli acquisti | 150,00
printed Rimanenze iniziali | 900,00
printed Capitale sociale | 10.000,00
printed Fornitori | 772,00
printed IVA sulle vendite | 104,00
printed IVA differita | 101,20
printed Totale generale | 11.804,00 | 11.804,00
printed Utile d'esercizio | 826,80
close
close
choose Contabilità > Partitari
fill Conto da: 14.01.001
fill a: 14.01.001
press Stampa
press Avvia
picture of page bank-2027
printed 9.000,00
printed 1.144,00 | 10.144,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 15/12/2026 | 2 | 610,00
close
fill Prospetto: scadenzario f
press Stampa
press Avvia
printed 30/11/2026 | 70 | 650,00
printed 30/12/2026 | 9 | 122,00
choose Archivi > Chiudi tutte le finestre
quit

today 31/12/2027
start again EMILIA
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 15/04/2027
fill Causale: INCC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 262
fill-cell 1 Dare: 610,00
fill-cell 1 Avere: 610,00
field IVA esigibile: 110,00
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 20/04/2027
fill Causale: PAGC
fill-cell 1 Conto dare: F00005
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 269
fill-cell 1 Dare: 122,00
fill-cell 1 Avere: 122,00
field IVA esigibile: 8,80
keys Ctrl+S
see Salvato
keys Ctrl+1
fill Data: 30/04/2027
fill Causale: GIRO
fill-cell 1 Conto dare: 20.02.001
fill-cell 1 Conto avere: 20.01.004
fill-cell 1 Dare: 826,80
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 10/05/2027
fill Da ordine n.: 1
fill Tipo: FT
cell 1 Quantità: 20
field Totale: 572,00
keys F9 Return Return Escape
see Fattura 1 · Bar Aurora
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
row 1: Aurora Evaso
not see Evaso in parte
close
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 31/12/2027
fill Causale: GIRO
fill-cell 1 Conto dare: 10.01.001
fill-cell 1 Conto avere: 35.01.002
fill-cell 1 Dare: 600,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Totale generale | 12.862,80 | 12.862,80
printed Utile (ricavi meno costi) | 220,00
close
close

# ---- 2028
quit

today 20/03/2028
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
see dal 01/01/2028 al 31/12/2028
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 12/01/2028
fill Causale: GIRO
fill-cell 1 Conto dare: 35.01.001
fill-cell 1 Conto avere: 10.01.001
fill-cell 1 Dare: 600,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Contabilità > Stampa dei registri IVA
pick Registro: A1 Fatture di acquisto
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: AE Acquisti intra UE
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C1 Corrispettivi
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: C2 Corrispettivi ventilati
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: V1 Fatture di vendita
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
pick Registro: VI Integrazioni e autofatture
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
fill Liquida fino al: 31/12/2027
fill Credito da usare: 46,00
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
keys Return
printed IVA esigibile | 162,00
printed IVA detratta | 8,80
printed IVA da versare | 107,20
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
pick Stampa definitiva, che chiude l'anno IVA: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
see L'anno IVA 2027 è chiuso
press OK
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Libro giornale
fill Data dal: 01/01/2027
fill al: 31/12/2027
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio civilistico
press Stampa
press Avvia
printed Totale Attivo | 11.963 | 11.804
printed Totale Passivo | 11.963 | 11.804
printed Utile (perdita) dell'esercizio | 220 | 827
picture of page sheet-2027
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
see Articoli registrati nel libro inventario: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
field Anno: 2027
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
printed Rimanenze finali 2027 | 600,00
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 10/05/2027
press Consolida
press Avvia
see Movimenti consolidati: 2.
keys Return
close
choose Archivi > Cambia esercizio
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 10.632,00
printed Clienti | 572,00
printed IVA sugli acquisti | 158,80
printed Rimanenze iniziali | 600,00
printed Capitale sociale | 10.000,00
printed Utili portati a nuovo | 826,80
printed Fornitori | 650,00
printed IVA sulle vendite | 266,00
printed Totale generale | 11.962,80 | 11.962,80
printed Risultato dell'esercizio precedente | 220,00
close
close
choose Manutenzione > Chiudi l'esercizio precedente…
picture close-2027-panel
press Procedi
press Avvia
see L'esercizio precedente è chiuso
see EMILIA-2027
picture closed-2027
keys Return
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Banca | 10.632,00
printed Clienti | 572,00
printed IVA sugli acquisti | 158,80
printed Rimanenze iniziali | 600,00
printed Capitale sociale | 10.000,00
printed Utili portati a nuovo | 826,80
printed Fornitori | 650,00
printed IVA sulle vendite | 266,00
printed Totale generale | 11.962,80 | 11.962,80
printed Utile d'esercizio | 220,00
close
close
choose Contabilità > Scadenzari e partite
press Stampa
press Avvia
printed 30/06/2027 | 1 | 286,00
printed 31/07/2027 | 1 | 286,00
close
fill Prospetto: scadenzario f
press Stampa
press Avvia
printed 30/11/2026 | 70 | 650,00
choose Archivi > Chiudi tutte le finestre
quit

today 10/01/2029
start again EMILIA
choose Contabilità > Prima nota
keys Ctrl+N
keys Ctrl+1
fill Data: 10/04/2028
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 2670
fill-cell 1 Dare: 650,00
fill-cell 1 Avere: 650,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Ingrosso
press Contabilità
field Saldo:
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Totale generale | 11.312,80 | 11.312,80
close
close
choose Manutenzione > Apri un nuovo esercizio…
see dal 01/01/2029 al 31/12/2029
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return

# ---- What the first year was lies beside the firm's archive
file EMILIA-2026/EMILIA-2026.SOLV
choose Archivi > Apri archivio…
choose Contabilità > Prima nota
rows 9
row 7: 31/12/2026 GIRO 900,00
picture copy-2026
close
choose Contabilità > Piano dei conti
open 14.01.001
field Saldo: 9.000,00
