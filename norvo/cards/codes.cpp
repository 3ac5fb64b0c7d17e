/*
 * Finds out which card a code stands for, and whether a changed field may keep its code. A form's
 * field names one archive, and `GetExtraDBDataList()` adds others from the dictionary;
 * `dbdecode()` asks them in that order and takes the first that has the code. The key to ask by
 * and the field that describes the card are derived from the archive's own keys unless the caller
 * names them. `judge_change()` joins this check with the field's rules, in an order that depends
 * on the archive behind the field.
 */
#include "norvo/cards/codes.h"

#include "common/errors.h"
#include "common/texts.h"
#include "database/archive.h"
#include "database/marks.h"
#include "kt4/base/memory.h"
#include "norvo/cards/card_record.h"
#include "norvo/cards/code_names.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/rules.h"
#include "norvo/session/field_text.h"
#include "norvo/session/session.h"
#include "records/DBMG.h"

#include <algorithm>

namespace norvo {

std::vector<Code> GetExtraDBDataList(Code field, Code first)
{
    std::vector<Code> archives {first};
    const std::string others = dictionary_text(id("LOOK"), field);
    // The dictionary's text is a row of codes of four bytes without separators: 8 bytes give two
    // archives, and a rest shorter than four is ignored. `first` stays in front, so it is asked
    // first.
    for (std::size_t at = 0; at + 4 <= others.size(); at += 4)
        archives.push_back(load_big<Code>(&others[at]));
    return archives;
}

// Other numbers in lists are those of cards.
Code archive_of_numbers(Code field)
{
    const Code list = list_of_field(field);
    const archinfo* const archive = list ? getnamedarchinfo(list_logic(list).archive) : nullptr;
    const Field key = archive ? key_field(*archive) : Field();
    return key.type == item_type::integer && !is_numbered(key) ? archive->code : 0;
}

// Cards that are numbered have their codes in the second key.
static int key_of_codes(const database::Archive& archive)
{
    using enum database::SegmentKind;
    const database::SegmentKind first = database::key_of(archive, 1).segments[0].kind;
    return first == code || first == folded ? 1 : 2;
}

// What the key after that of the codes sorts by; in an archive without one, the text that follows the code.
static Field own_description(const database::Archive& archive)
{
    const int codes = key_of_codes(archive);
    if (database::has_key(archive, codes + 1)) {
        const database::Segment& part = database::key_of(archive, codes + 1).segments[0];
        return {0, part.offset, part.length};
    }
    const int code = database::key_of(archive, codes).segments[0].offset;
    // With the code at offset 4 and text fields at 0, 4 and 12, this takes the one at 12.
    const auto text = std::ranges::find_if(archive.fields,
        [code](const Field& field) { return field.offset > code && field.type == item_type::text; });
    return text == archive.fields.end() ? Field() : *text;
}

static Field description_of(const database::Archive& archive, Code field)
{
    const auto named = std::ranges::find(archive.fields, field, &Field::id);
    // A field of 0, or one that the archive doesn't have, falls back to the archive's own
    // description.
    return field && named != archive.fields.end() ? *named : own_description(archive);
}

Result dbdecode(std::span<const CodeSource> sources, ConstBytes code, std::string& name)
{
    const std::string_view text = stored_text(code);
    name.clear();
    // An empty field is no error: it answers 0 with an empty name.
    if (text.empty())
        return 0;
    if (text[0] == '#') {
        name = MGetString(text_id::DIVE);
        return 0;
    }
    // The first archive where the code is found decides, even if its card is marked as deleted;
    // the name is filled in then too. An archive that is unknown or can't be read is passed over
    // like one without the code.
    for (const CodeSource& source : sources) {
        const database::Archive* archive = database::find_archive(source.archive);
        std::vector<std::byte> record(archive ? archive->length : 0);
        if (!archive || !ZRTDBDecode(source.archive, source.key, code, record).ok())
            continue;
        name = field_text(description_of(*archive, source.description).in(std::span(record)));
        return is_marked(record, database::Mark::greyed) ? refusal::code_deleted : 0;
    }
    return refusal::not_in_table;
}

Result dbdecode(const std::vector<Code>& archives, ConstBytes code, std::string& name)
{
    std::vector<CodeSource> sources;
    // Unknown archives drop out here, because the key of the codes depends on the archive's
    // definition.
    for (const Code code : archives)
        if (const database::Archive* archive = database::find_archive(code))
            sources.push_back({code, key_of_codes(*archive)});
    return dbdecode(sources, code, name);
}

Result check_code(const forms::Form& form, Code field, ConstBytes code)
{
    const auto place = static_cast<std::size_t>(
        std::ranges::find(form.items, field, &Kt2DataItem::id) - form.items.begin());
    // A form can have items without an entry in `fields`. Those hold no code and answer 0, as do
    // fields without a lookup.
    if (place >= form.fields.size() || !form.fields[place].lookup)
        return 0;
    std::string name;
    return name_in_field(form, place, code, name);
}

// An article may be typed by its barcode: the rules look it up, and put its own code there.
static bool takes_other_codes(const forms::Form& form, Code field)
{
    const auto place = std::ranges::find(form.items, field, &Kt2DataItem::id) - form.items.begin();
    return place < std::ssize(form.fields)
        && form.fields[static_cast<std::size_t>(place)].lookup == DBMG::code;
}

std::int32_t judge_change(const forms::Form& form, const FormValues& values, Code field,
    const std::function<std::int32_t()>& run_rules)
{
    // For most codes the check comes first, and the rules don't run for an unknown one.
    if (!takes_other_codes(form, field)) {
        const std::int32_t unknown = check_code(form, values, field);
        return unknown ? unknown : run_rules();
    }
    // Here the rules must run first, since they may replace what was typed. Checked before them, a
    // barcode would count as an unknown code.
    const std::int32_t answer = run_rules();
    // A refusal ends it. A warning is held back until the code is checked: an unknown code
    // outweighs it, a known one lets it through.
    if (answer && !warns(answer))
        return answer;
    const std::int32_t unknown = check_code(form, values, field);
    return unknown ? unknown : answer;
}

}
