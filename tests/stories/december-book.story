# December's register is printed in January, and its pages are still those of the old year.
today 15/01/2027
begin in booked
choose Manutenzione > Impostazioni del programma
pick Numera e intesta le pagine dei libri obbligatori: Sì
keys Ctrl+S
see Le impostazioni sono state salvate
keys Return
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Contabilità > Stampa dei registri IVA
pick Registro: V1 Fatture di vendita
field al: 31/12/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
printed Emilia Forniture Srl - RE · Fatture di vendita · Anno 2026
quit
