/*
 * Puts the name of the card that a code stands for beside each lookup field of a form.
 * `CodeNames::show()` compares the code in each such field with the one it named last, and looks
 * up what differs through `name_in_field()`, which goes by number or by text code. While keys are
 * still coming in, an unfinished code gets an empty note and is taken up again in a later turn.
 * `code_was_chosen()` ends that wait at once for a code that came from a lookup.
 */
#include "norvo/cards/code_names.h"

#include "common/errors.h"
#include "database/archive.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "kt4/windows/program_record.h"
#include "norvo/cards/codes.h"
#include "norvo/session/field_text.h"

#include <algorithm>

namespace norvo {

// Its name is the second key.
static Result name_of_number(Code in, ConstBytes number, std::string& name)
{
    const database::Archive* archive = database::find_archive(in);
    std::vector<std::byte> record(archive ? archive->length : 0);
    name.clear();
    // The number 0 means that no card was chosen: it succeeds with an empty name.
    if (!archive || is_zero(number))
        return 0;
    if (!ZRTDBDecode(in, 1, number, record).ok())
        return refusal::not_in_archive;
    const database::Segment& words = database::key_of(*archive, 2).segments[0];
    name = field_text(Field {0, words.offset, words.length}.in(std::span(record)));
    return 0;
}

Result name_in_field(const forms::Form& form, std::size_t field, ConstBytes value, std::string& name)
{
    const Code archive = form.fields[field].lookup;
    return form.items[field].type == item_type::integer
        ? name_of_number(archive, value, name)
        : dbdecode(GetExtraDBDataList(form.items[field].id, archive), value, name);
}

static std::uint32_t chosen_at = 0;  // ticks

void code_was_chosen()
{
    chosen_at = platform::ticks();
}

static bool is_typing()
{
    constexpr std::uint32_t pause = 30;  // ticks
    // With a choice at tick 900 and a key at 1000, this holds until tick 1029. A choice made at
    // 1000 or later ends it at once.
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
    // Blanks fill the field up to its length: "AB" in a field of four becomes "AB  ".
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
            // An empty optional equals no text, so the next turn comes back to this field even if
            // nothing more is typed.
            named.reset();
        } else {
            // Kept before the lookup and whatever its answer, so an unknown code isn't asked for
            // again in each turn.
            named = stored_text(code);
            ignore(name_in_field(definition, i, code, name), "an unknown code has no name");
        }
        FMSetNote(form, field, std::move(name));
    }
}

}
