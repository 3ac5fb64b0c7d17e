# Who makes a causal for his sales and takes a register of purchases is told so: their VAT was deducted.
today 31/01/2026
begin in counter
choose Contabilità > Causali contabili
keys Ctrl+N
fill Codice: FAGR
fill Descrizione: Fattura agriturismo
pick Tipo: Fattura di vendita
fill Registro IVA: A1
keys Ctrl+S
see Gli acquisti vanno in un registro IVA di acquisti, e solo loro
focus Registro IVA
fill Registro IVA: V1
keys Ctrl+S
see Salvato FAGR
