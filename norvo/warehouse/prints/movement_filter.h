// The warehouse and the deposit that a print is limited to, and what prints say of a movement.
#pragma once

#include "records/DBMV.h"
#include "rules/document_kind.h"

#include <string>

namespace norvo {

struct Places {
    std::string warehouse;  // empty: all
    std::string deposit;

    bool touches(RecordView<DBMV::Stored> movement) const;  // with either of its sides
    std::string in_words() const;
};

// Of a panel that asks for all or one of each.
Places places_of(const auto& options)
{
    return {options.warehouses == decltype(options.warehouses)::one ? options.warehouse : "",
        options.deposits == decltype(options.deposits)::one ? options.deposit : ""};
}

// Of a panel that asks for our own goods, those of others, or all; nothing for all.
template <class Goods> std::string goods_in_words(Goods goods)
{
    if (goods == Goods::all)
        return {};
    return goods == Goods::own ? "Merce propria" : "Merce di terzi";
}

struct Sides {  // a transfer stands on both
    rules::Dec loaded;
    rules::Dec unloaded;
};
Sides sides_of(RecordView<DBMV::Stored> movement, const rules::Dec& quantity);

std::string route_of(RecordView<DBMV::Stored> movement);  // "01/01 > 02/01": warehouses and deposits
rules::DocumentKind kind_of_sale(RecordView<DBMV::Stored> movement);  // of its document, or none
// Before the number of what sold its goods: "N.C. ", "Ric. ", or the given word for an invoice.
std::string sale_in_brief(RecordView<DBMV::Stored> movement, const std::string& invoice);
std::string document_of(RecordView<DBMV::Stored> movement);  // its note or invoice; "Bozza" of a draft

}
