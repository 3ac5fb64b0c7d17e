#include "norvo/exchange/cards/typed_text.h"

#include "common/arrivals.h"
#include "common/upkeep.h"
#include "norvo/cards/lost_digits.h"

namespace norvo {

void TypedText::refuse(std::int32_t reason, Code field, const std::string& about)
{
    refused = reason;
    refused_field = field;
    about_refusal = about;
}

void TypedText::look_at(Code archive, const IEMColumn& column, std::string_view text, const Kt2Image& image)
{
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, column.path, &item) < 0 || item.type != item_type::text)
        return;
    if (is_shortened(text))
        return refuse(refusal::number_shortened, item.id);
    if (!is_too_long(text, item.length))
        return;
    if (names_card(archive, static_cast<std::uint16_t>(item.offset)))
        refuse(refusal::code_too_long, item.id);
    else
        cut.push_back(item.id);
}

void TypedText::warn(CardImport& cards) const
{
    for (const Code field : cut)
        cards.warn(warning::text_was_cut, field);
}

}
