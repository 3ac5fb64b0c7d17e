# A summary takes everybody from the first code on, and its window says no other end.
today 12/03/2026
begin in emilia
choose Contabilità > Scadenzari e partite
fill Codice da: C00002
field a: C00002
pick Prospetto: Riepilogo clienti
field a:
fill Codice da: C00001
field a:
pick Prospetto: Fatture dei fornitori
field a: C00002
