// The list of the types of documents, and what F4 offers of it: the kinds that a field takes.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/trade/numbering.h"

namespace norvo {

void document_types_list(ListLogic& list);

template <rules::DocumentKind first, rules::DocumentKind last = first> void types_lookup(ListLogic& list)
{
    list = list_logic(TBTD::code);
    list.suits = [](ConstBytes type) {
        return kind_of(DocumentType(type)) >= first && kind_of(DocumentType(type)) <= last;
    };
}

inline constexpr auto sales_types_lookup
    = types_lookup<rules::DocumentKind::delivery_note, rules::DocumentKind::invoice_with_receipt>;

}
