# A periodic declaration and a settlement typed by hand work out their own totals.
today 12/03/2026
begin in emilia
choose Contabilità > Modelli IVA
keys Ctrl+N
see Modello IVA 1
field Numero: 1
field Ragione sociale: Emilia Forniture Srl
press Liquidazione
fill IVA esigibile: 100
fill IVA detratta: 150
field IVA a credito: 50,00
field Credito del periodo: 50,00
field Da versare:
fill Debito precedente: 80
fill Interessi: 1
fill Acconto versato: 10
field IVA dovuta: 30,00
field Credito del periodo:
field Da versare: 21,00
field Versato: 21,00
keys Ctrl+S
field Numero: 2
close
close
choose Contabilità > Liquidazioni IVA
keys Ctrl+N
see Liquidazione IVA 1
keys Ctrl+PageDown
see Credito per compensazioni
fill Compensabile: 100
fill Usato in liquidaz.: 130
field Residuo: -30,00
keys Ctrl+S
field Numero: 2
quit
