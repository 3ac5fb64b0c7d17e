# In January a van is sold and a car bought. Last year's register and list know of neither: they say what the balance sheet does.
today 31/12/2026
begin in emilia
steps register
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Cambia esercizio
    choose Contabilità > Registro dei beni ammortizzabili
    press Stampa
    press Avvia
choose Contabilità > Cespiti
keys Ctrl+N
fill Descrizione: Furgone
fill Categoria: AM
fill Acquistato il: 01/03/2026
fill Valore del bene: 12000
fill-cell 1 Data: 31/12/2026
fill-cell 1 Movimento: Ammortamento
fill-cell 1 Ordinario %: 10
keys Ctrl+S
see Salvato
quit

today 12/01/2027
start again EMILIA
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Contabilità > Cespiti
open Furgone
press Modifica
fill-cell 2 Data: 12/01/2027
fill-cell 2 Movimento: Vendita
fill-cell 2 Importo: 9000
pick Stato: Venduto
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Descrizione: Auto
fill Categoria: AM
fill Acquistato il: 12/01/2027
fill Valore del bene: 7000
keys Ctrl+S
see Salvato

do register
printed In uso
printed 31/12/2026 | Ammortamento | 1.200,00 | 10.800,00
not printed Vendita
not printed 7.000,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Elenco dei cespiti
press Stampa
press Avvia
printed In uso | 12.000,00 | 1.200,00
printed Totale | 12.000,00 | 1.200,00 | 10.800,00
not printed Auto
do register
printed Venduto
printed 12/01/2027 | Vendita | 9.000,00
printed 12/01/2027 | Acquisto | 7.000,00

# What was sold is no part of what the firm still has.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Elenco dei cespiti
press Stampa
press Avvia
printed Totale | 7.000,00 | 0,00 | 0,00 | 7.000,00
not printed Furgone
close
pick Venduti: Sì
press Stampa
press Avvia
printed Furgone | Venduto
