# A table is printed to the viewer, saved as a PDF from there, and printed into files that open again.
begin in preset
choose Contabilità > Aliquote IVA
press Stampa
press Avvia
printed pages 1
printed 22D4 | IVA 22% detraibile al 40% | 22,00 | 60,00
not printed 22D4 | 50,00
