/*
 * Shows the company's label settings and writes back what was changed in them. load brings each
 * stored choice into range or puts a default in its place; store compares the wanted options with
 * the saved ones and writes the differences in one transaction. The font lives in the preferences,
 * outside that transaction, so it may be kept even if the rest fails.
 */
#include "norvo/upkeep/label_settings.h"

#include "common/inventory.h"
#include "database/client.h"
#include "database/transaction.h"
#include "norvo/session/company_records.h"
#include "norvo/session/preferences.h"
#include "norvo/warehouse/labels/label.h"

namespace norvo {

static constexpr Code font_key = id("falf");
static constexpr const char* usual_font = "pos_ALPHA_39";

// The place in a choice of so many items.
template <class Choice> static Choice chosen(int stored, int items, Choice otherwise)
{
    // Items count from 1, so a stored 0, or an 8 among seven items, gives the default.
    return stored >= 1 && stored <= items ? static_cast<Choice>(stored) : otherwise;
}

void LabelSettingsPanel::load()
{
    const LabelSettings now = label_settings();
    options.format = chosen(static_cast<int>(now.format), 3, ETKF::Format::medium);
    options.source = chosen(static_cast<int>(now.code), 3, ETKF::Source::barcode);
    options.kind = now.code39 ? ETKF::Kind::code39 : ETKF::Kind::ean13;
    options.size = chosen(company_status()[SYST::barcode_size], 7, ETKF::Size::points24);
    options.columns = now.columns;
    options.font = get_ctring_from_prefs(font_key);
    if (options.font.empty())
        options.font = usual_font;
}

Result LabelSettingsPanel::store(const Options& wanted)
{
    // An empty name isn't written: the font stored before stays.
    if (!wanted.font.empty())
        ignore(tell_failure(
                   keep_text_in_prefs(font_key, wanted.font), "Il nome del carattere non è stato salvato."),
            "it is told, and the rest is saved without it");
    Transaction transaction;
    // The status is read again inside the transaction, so the changes go onto its present state
    // and not onto what load saw.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    auto status = company_status();
    // What others have changed meanwhile stays, as does a height in points, which the choice lacks. Where
    // nothing is stored, what is shown counts as chosen.
    const auto keep = [&](const auto& field, auto now, auto before) {
        if (now != before || status[field] == 0)
            status.set(field, now);
    };
    keep(SYST::label_format, wanted.format, saved.format);
    keep(SYST::label_code, wanted.source, saved.source);
    keep(SYST::barcode_kind, wanted.kind, saved.kind);
    keep(SYST::barcode_size, wanted.size, saved.size);
    keep(SYST::label_columns, wanted.columns, saved.columns);
    const Result written = ZRTWrite_Systatus(zrt_udp.status);
    // Without a commit nothing of a failed write is to remain.
    return written.ok() ? transaction.commit() : written;
}

void LabelSettingsPanel::grey()
{
    // Size and font can be set only for code39.
    enable({options.size, options.font}, options.kind == ETKF::Kind::code39);
}

Refusal LabelSettingsPanel::check()
{
    // narrow_label_columns is accepted whatever the range from 0 to 5 says.
    const bool fit = options.columns == narrow_label_columns || !is_outside(&Options::columns, 0, 5);
    return {fit ? 0 : refusal::too_many_label_columns, options.columns};
}

}
