// The tables of the export, each by its function. Their order is the receiver's: a table refers to earlier
// ones, and reads what they gathered.
#pragma once

#include "norvo/exchange/books/export.h"

namespace norvo::books {

using Dump = void (*)(Export& run);
// Each function gets only the run, so what one table leaves for another lies in `run.gathered`. A
// function moved ahead of the one that fills its list would find nothing there and write fallbacks
// or no records, with no error to show it.
extern const std::span<const Dump> tables;

void dump_TBUT(Export& run);
void dump_SEDI(Export& run);
void dump_TBPU(Export& run);
void dump_ATTIVITA(Export& run);
void dump_TBES(Export& run);
void dump_TBVA(Export& run);
void insert_STATO_ARCHIVI(Export& run);
void dump_TBAI(Export& run);
void dump_TBTC(Export& run);
void dump_TBPG(Export& run);
void dump_TBCP(Export& run);
void dump_TBCO(Export& run);
void dump_TBCR(Export& run);
void dump_TBMM(Export& run);
void dump_DBDR(Export& run);
void dump_DBCA(Export& run);
void dump_TBXE(Export& run);
void dump_DBSK(Export& run);
void new_dump_CODICI_FISSI(Export& run);
void dump_TBCT(Export& run);
void dump_TBOL(Export& run);
void dump_TBTP(Export& run);
void dump_TBMA(Export& run);
void dump_TBDE(Export& run);
void dump_TBCM(Export& run);
void dump_DBAG(Export& run);
void dump_TBZO(Export& run);
void dump_DBBA(Export& run);
void dump_DBBZ(Export& run);
void dump_TBRV(Export& run);
void dump_TBCC(Export& run);
void dump_DBLI(Export& run);
void dump_TBRG(Export& run);
void dump_TBSC(Export& run);
void dump_TBVE(Export& run);
void dump_DBCF(Export& run);
void dump_TBMF(Export& run);
void dump_TBQA(Export& run);
void dump_TBQC(Export& run);
void dump_DBPE(Export& run);
// Reads the articles before it writes: the units, the units of each article and the producers are
// gathered here. `unit_in_row` and `dump_one_unita_misura` fall back on "PZ" or the row's own unit
// for what they don't find, so tables that use them belong after it.
void dump_UNITA_MISURA(Export& run);
// Writes the producers that `dump_UNITA_MISURA` found in the articles, so it has to follow it.
void dump_PRODUTTORI(Export& run);
void dump_DBMG(Export& run);
void dump_DBLP(Export& run);
void dump_DBIN(Export& run);
void dump_DBMI(Export& run);
void dump_DBAC(Export& run);
void dump_DBCS(Export& run);
void dump_TBTD(Export& run);
void dump_DBOR(Export& run);
void dump_DBAQ(Export& run);
void dump_DBLO(Export& run);
void dump_DBML(Export& run);
void dump_DBMV(Export& run);
void dump_DBDF(Export& run);
void dump_INDIRIZZI(Export& run);
void dump_CONTATTI(Export& run);
void dump_DBEF(Export& run);
void dump_DBPR(Export& run);
void dump_TBCB(Export& run);
void dump_DBCE(Export& run);
void dump_DBMC(Export& run);
void dump_DBPA(Export& run);
void dump_DBPN(Export& run);
void dump_DBPA_pagamenti(Export& run);
void dump_TBLQ(Export& run);
void dump_DBFD(Export& run);
// Adds rows to the table that `dump_DBFD` fills with its documents, and names each document by its
// reference, so it follows it.
void dump_DBFD_incassi(Export& run);
void dump_TBDP(Export& run);
void dump_DBPM_Compensi(Export& run);
void dump_DBPM_Versamenti(Export& run);
void dump_DBSN(Export& run);

}
