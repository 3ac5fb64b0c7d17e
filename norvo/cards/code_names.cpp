#include "norvo/cards/code_names.h"

#include "kt4/base/memory.h"
#include "kt4/windows/program_record.h"
#include "norvo/cards/codes.h"
#include "norvo/session/field_text.h"

#include <algorithm>

namespace norvo {

static std::uint32_t chosen_at = 0;  // ticks

void code_was_chosen()
{
    chosen_at = platform::ticks();
}

static bool is_typing()
{
    constexpr std::uint32_t pause = 30;  // ticks
    return AppPars.lastKeyTicks > chosen_at && platform::ticks() - AppPars.lastKeyTicks < pause;
}

// Of the field with the caret, the text that stands there.
static std::vector<std::byte> code_in(const FMDesc& form, std::size_t field, ConstBytes stored)
{
    std::vector<std::byte> code(stored.begin(), stored.end());
    const bool has_caret = FMActiveField(form) == static_cast<int>(field) + 1;
    if (!has_caret || form_definition(form).items[field].type != item_type::text)
        return code;
    const std::string typed = FMTypedText(form);
    if (typed.size() > code.size())  // a name, which stands for no card yet
        return {};
    std::ranges::fill(code, std::byte {' '});
    std::ranges::copy(
        std::as_bytes(std::span(typed)).first(std::min(typed.size(), code.size())), code.begin());
    return code;
}

void CodeNames::show(FMDesc& form)
{
    const forms::Form& definition = form_definition(form);
    for (std::size_t i = 0; i < definition.fields.size(); ++i) {
        const Code field = definition.items[i].id;
        if (!definition.fields[i].lookup)
            continue;
        const ConstBytes stored = field_bytes(FMKt2Image(form), field);
        const std::vector<std::byte> code = code_in(form, i, stored);
        auto& named = shown[field];
        if (named == stored_text(code))
            continue;
        std::string name;
        if (is_typing() && !std::ranges::equal(code, stored)) {
            named.reset();
        } else {
            named = stored_text(code);
            ignore(dbdecode(GetExtraDBDataList(field, definition.fields[i].lookup), code, name),
                "an unknown code has no name");
        }
        FMSetNote(form, field, std::move(name));
    }
}

}
