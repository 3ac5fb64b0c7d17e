// "Esporta…" and "Importa…" of Manutenzione: any archive as text, and back.
#pragma once

#include "common/upkeep.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/upkeep/text_fields.h"
#include "panels/EXPO.h"
#include "panels/IMPO.h"
#include "records/DBCF.h"

#include <algorithm>
#include <iterator>

namespace norvo {

// Both ask for an archive, and for its fields by their second verb.
template <class Options, TextWay way> class TextPanel : public Panel<Options> {
public:
    Result run_second(const Options&) override
    {
        if (has_lines_of_rows(*archive)) {
            say_outcome(MGetString(text_id::TXRW));
            return 0;
        }
        if (!choose_text_fields(way, archive, fields))
            return 0;
        // choose_text_fields has already changed archive, while chosen() still goes by the option.
        // The option must follow, or rules() would see a difference and put all fields of the old
        // archive in place of the loaded list. As rules() then finds both equal, archive_chosen()
        // has to be called from here.
        if (archive != chosen()) {  // a saved list was of another one
            // The option counts from 1: an archive found at index 2 is stored as 3.
            choose(std::ranges::find(archives, archive) - archives.begin() + 1);
            archive_chosen();
        }
        return 0;
    }

protected:
    virtual void archive_chosen() { }

    const archinfo* archive = nullptr;
    TextFields fields;

private:
    void start() override
    {
        archives = archives_as_text(way);
        std::ranges::copy(archives_with_rows(way), std::back_inserter(archives));
        // Sorted before the names are offered, since the option is a place in this same order.
        std::ranges::sort(archives, {}, [](const archinfo* one) { return one->definition->name; });
        std::vector<std::string> names;
        for (const archinfo* one : archives)
            names.emplace_back(one->definition->name);
        this->offer(this->options.archive, names);
        const auto parties = std::ranges::find(archives, DBCF::code, &archinfo::code);
        choose(parties == archives.end() ? 1 : parties - archives.begin() + 1);
    }
    void rules() override
    {
        // Leaving early keeps the person's fields when something else in the window changes. The
        // null archive of a new panel differs from any chosen one, so the first call fills the
        // fields.
        if (archive == chosen())
            return;
        archive = chosen();
        fields = all_text_fields(*archive);
        archive_chosen();
    }

    Refusal check() override
    {
        return fields.empty() && !has_lines_of_rows(*archive)
            ? Refusal {refusal::no_field_chosen, this->options.archive}
            : Refusal {};
    }

    // Needs an option from 1 to the number of archives; 0 would wrap round to a huge index.
    const archinfo* chosen() const { return archives[static_cast<std::size_t>(this->options.archive) - 1]; }
    void choose(std::ptrdiff_t place) { this->options.archive = static_cast<std::int32_t>(place); }

    std::vector<const archinfo*> archives;
};

class ExportPanel final : public TextPanel<EXPO::Options, TextWay::out> {
public:
    Result run(const Options& wanted) override;

private:
    void archive_chosen() override
    {
        const bool has_card = getnamedarchinfo(archive->code) != nullptr;  // the lists' prices have none
        // Count and value: a list of one code, or an empty one where there is no card.
        options.conditions = Conditions(std::vector<Code>(has_card ? 1 : 0, archive->code));
        enable({options.beside, options.lots}, has_lines_of_rows(*archive));
    }
};

class ImportPanel final : public TextPanel<IMPO::Options, TextWay::in> {
public:
    Result run(const Options& wanted) override;
};

}
