# The fixed codes and the status of the archives: looked at, changed a page at a time, and found again.
begin in preset
choose Contabilità > Codici fissi
picture fixed-codes-1
pick Pagina: Fatturazione
press Modifica
fill Causale d'incasso:
keys Shift+Tab F4
see Generale
not see Fattura
keys Return
fill %: 2
fill oppure fisse: 5
see indica la percentuale oppure la spesa
fill oppure fisse:
picture fixed-codes-2
pick Pagina: Effetti
press Torna alla scheda
field Pagina: Fatturazione
press Salva
press Chiudi
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
press Modifica
fill Compensabile: 1000
fill Usato per tributi: 300
field Residuo: 700,00
keys Ctrl+Up
fill Credito annuale: 50
picture fixed-codes-3
press Salva
see numerazioni
press Salva
kill
start again PRESET
choose Manutenzione > Stato degli archivi
pick Pagina: IVA
field Residuo: 700,00
field Credito annuale: 50,00
keys Ctrl+L
field Credito annuale: 96.814
keys Ctrl+L
field Credito annuale: 50,00
choose Contabilità > Codici fissi
pick Pagina: Fatturazione
field %: 2,00
