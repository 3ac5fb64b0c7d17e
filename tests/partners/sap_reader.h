// Reads the files for SAP systems as these do, by their own tables.
#pragma once

#include "tests/partners/edi_reader.h"

// The tables for journal entries and customers are static locals: they are built on the first
// call, and the reference stays valid until the program ends. A layout gives the tag that opens a
// record, the record's length and its fields; a field has a name, an offset counted from zero and
// a width. So EDI_DC40_U fills offsets 0 to 9, and client takes 10 to 12. Tests look fields up by
// these names, so a name changed here must change there too.
inline const std::vector<EdiLayout>& idocs()
{
    static const EdiLayout control {"EDI_DC40_U", 524,
        {{"client", 10, 3}, {"release", 29, 4}, {"direction", 35, 1}, {"type", 39, 30}, {"message", 99, 30},
            {"sender port", 148, 10}, {"LS", 158, 2}, {"sender", 162, 10}, {"receiver port", 263, 10},
            {"receiver", 277, 10}, {"date", 378, 8}, {"time", 386, 6}, {"serial", 504, 14}}};
    // No segment has a field before offset 63. The same figure can have another width in another
    // segment: taxable has 15 places in E2FISEG and 17 in E2FISET, so 280.00 is read with nine
    // leading zeros in one and eleven in the other.
    static const std::vector<EdiLayout> layouts {control,
        {"E2FIKPF", 524,
            {{"company", 63, 6}, {"number", 69, 10}, {"kind", 83, 2}, {"date", 85, 8}, {"date again", 93, 8},
                {"zeros", 103, 8}, {"reference", 143, 16}, {"currency", 184, 3}, {"RFBU", 200, 4},
                {"BKPF", 204, 4}, {"EUR", 233, 3}}},
        {"E2FISEG", 1045,
            {{"item", 63, 3}, {"key", 93, 2}, {"account kind", 95, 1}, {"side", 96, 1}, {"vat code", 105, 2},
                {"amount", 107, 15}, {"amount again", 152, 15}, {"taxable", 202, 15},
                {"taxable again", 217, 15}, {"A", 232, 1}, {"MWS", 233, 3}, {"GIGR", 345, 4},
                {"fixed code", 352, 10}, {"our account", 362, 9}, {"X", 435, 1}, {"partner", 448, 10}}},
        {"E2FINBU", 558,
            {{"8", 94, 1}, {"customer", 95, 6}, {"due", 114, 8}, {"payment", 122, 4}, {"total", 155, 15},
                {"payment kind", 200, 1}, {"reference", 343, 30}}},
        {"E2FISET", 426,
            {{"item", 63, 3}, {"vat code", 66, 2}, {"account", 68, 10}, {"side", 81, 1}, {"taxable", 82, 17},
                {"taxable again", 99, 17}, {"vat", 116, 15}, {"vat again", 131, 15}, {"MWS", 146, 3},
                {"MWAI", 264, 4}, {"zeros", 268, 8}, {"more zeros", 339, 8}, {"no time", 417, 6}}},
        {"E2KNA1M", 928,
            {{"code", 66, 7}, {"Spettabile", 76, 10}, {"country", 216, 2}, {"name", 242, 35},
                {"end of name", 277, 5}, {"second name", 282, 35}, {"mail", 347, 35}, {"town", 384, 35},
                {"postcode", 474, 6}, {"province", 484, 2}, {"short name", 499, 10}, {"tax code", 511, 16},
                {"short vat", 527, 11}, {"address", 540, 35}, {"telephone", 590, 16}, {"fax", 622, 31},
                {"reference", 724, 6}, {"vat", 730, 14}, {"person", 846, 1}, {"IT", 926, 2}}},
        {"E2KNB1M", 307,
            {{"company", 66, 6}, {"002", 74, 3}, {"account", 79, 10}, {"payment kind", 118, 1},
                {"payment", 130, 4}}},
        {"E2KNBKM", 483,
            {{"country and codes", 66, 18}, {"account", 84, 18}, {"check", 102, 2}, {"name", 129, 40},
                {"address", 189, 35}, {"town", 224, 35}, {"codes again", 273, 15}}}};
    return layouts;
}

// A bank's, for the invoices of its supplier.
inline const std::vector<EdiLayout>& bank_records()
{
    // The sign has a place of its own right behind the figure: in record 1 the total fills 80 to
    // 108 and the sign 109, in record 2 the amount fills 74 to 102 and the sign 103.
    static const std::vector<EdiLayout> layouts {
        {"1", 519,
            {{"X", 1, 1}, {"kind", 2, 2}, {"date", 4, 8}, {"number", 20, 16}, {"bank", 36, 3}, {"EUR", 50, 3},
                {"total", 80, 29}, {"sign", 109, 1}, {"X again", 110, 1}, {"description", 145, 20},
                {"B", 230, 1}, {"5", 365, 1}, {"description again", 469, 20}}},
        {"2", 241,
            {{"document", 1, 16}, {"row", 17, 6}, {"order", 23, 10}, {"position", 33, 5}, {"note", 38, 10},
                {"I5", 57, 2}, {"note date", 59, 8}, {"amount", 74, 29}, {"sign", 103, 1},
                {"quantity", 104, 17}}}};
    return layouts;
}
