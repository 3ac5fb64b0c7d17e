#include "norvo/trade/type_lookup.h"

namespace norvo {

// Of the type that it borrows its numbers from, too.
static std::string last_number(ConstBytes type)
{
    const std::int32_t number = last_issued(DocumentType(type)[TBTD::TDCD]).number;
    return number == 0 ? "" : std::to_string(number);
}

void document_types_list(ListLogic& list)
{
    list.columns = {{"Ultimo numero", 13, last_number, true}};
}

}
