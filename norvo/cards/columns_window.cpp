/*
 * Lets the user choose which columns an archive's list shows, how wide they are, and whether a
 * code appears as itself or as a name. The dialog works on a copy that holds the shown columns
 * first and the available ones after them, so showing or hiding one moves it across the border at
 * `shown`. The first `fixed` columns can't be changed. `choose_columns()` writes the front part
 * back to the archive and updates the list after the dialog is confirmed; otherwise the archive
 * stays as it was.
 */
#include "norvo/cards/columns_window.h"

#include "kt4/windows/object_calls.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/cards/list_window.h"
#include "norvo/session/columns.h"

#include <algorithm>
#include <map>
#include <utility>

namespace norvo {

namespace {

constexpr int columns_window = 1094;

class ColumnsDialog final : public ListDialog {
public:
    explicit ColumnsDialog(const archinfo& archive)
        : ListDialog(id("FIEL"), Purpose::change)
        , archive(archive)
        , columns(archive.columns)
        , shown(columns.size())
        , fixed(std::min(getNumSenzaOpzioni(archive.code), shown))
        , most(shown + free_columns())
    {
        // The counts above are taken before these are added, so what is added here starts out
        // hidden. A column that is already shown isn't listed twice.
        for (IndexColumn& column : fill_desclist_from_card(archive))
            if (std::ranges::none_of(archive.columns,
                    [&](const IndexColumn& known) { return known.item.id == column.item.id; }))
                columns.push_back(std::move(column));
        for (IndexColumn& field : fields_to_choose(archive))
            field_names.emplace(field.item.id, std::move(field.title));
    }

    std::vector<IndexColumn> chosen() const { return {columns.begin(), columns.begin() + distance(shown)}; }

private:
    static std::ptrdiff_t distance(std::size_t count) { return static_cast<std::ptrdiff_t>(count); }

    ListSource source() override
    {
        // Rows of the dialog count from 1, places in `columns` from 0.
        return {.columns = {{"Campo", 36}, {"Colonna", 9, true}, {"Larghezza", 11, true}, {"Mostra", 10}},
            .row = [this](int row) { return cells(static_cast<std::size_t>(row) - 1); }};
    }
    ListRow cells(std::size_t place) const;
    bool holds_codes(std::size_t place) const
    {
        // Fixed and hidden columns answer false, which also keeps the names button grey for them.
        return place >= fixed && place < shown && archive_of_codes(archive, columns[place]);
    }
    void row_shown() override;
    void switch_names();
    int rows() const override { return static_cast<int>(columns.size()); }
    std::string name(int row) const override { return name_of(columns[static_cast<std::size_t>(row) - 1]); }
    const std::string& name_of(const IndexColumn& column) const
    {
        const auto known = field_names.find(column.item.id);
        return known == field_names.end() ? column.title : known->second;
    }
    void toggle(int row) override;
    void used(Code object, int button) override;
    void widen(int characters);

    const archinfo& archive;
    std::vector<IndexColumn> columns;  // those that are shown come first
    std::size_t shown;
    // Never more than the columns shown at the start, so `shown` can be set back to it.
    const std::size_t fixed;
    const std::size_t most;
    std::map<Code, std::string> field_names;
};

constexpr int wider = 3, narrower = 4, names = 5, remove_all = 6;  // the buttons

ListRow ColumnsDialog::cells(std::size_t place) const
{
    const IndexColumn& column = columns[place];
    // A hidden column has neither place nor width to show, so its row ends after the name.
    if (place >= shown)
        return {{name_of(column)}};
    const char* shows = shows_names(column) ? "il nome" : "il codice";
    return {{name_of(column), std::to_string(place + 1), std::to_string(column.width),
        holds_codes(place) ? shows : ""}};
}

void ColumnsDialog::row_shown()
{
    // The button's number gives its bit: 5 becomes 1 << 4. Without a selected row the place wraps
    // to a huge number, which `holds_codes()` turns down.
    WMEnableSome(record, id("butt"), 1 << (names - 1), holds_codes(static_cast<std::size_t>(row()) - 1));
}

void ColumnsDialog::switch_names()
{
    constexpr int room_for_names = 24;
    const auto place = static_cast<std::size_t>(row()) - 1;
    if (!holds_codes(place))
        return;
    IndexColumn& column = columns[place];
    show_names(column, !shows_names(column));
    // Each switch sets the width anew, 24 for names or the code's own length, and replaces one
    // that was set by hand.
    column.width = shows_names(column) ? room_for_names : column.item.length;
}

void ColumnsDialog::toggle(int row)
{
    const auto place = static_cast<std::size_t>(row) - 1;
    const auto column = columns.begin() + distance(place);
    if (place < fixed || (place >= shown && shown >= most)) {
        platform::beep();
    } else if (place < shown) {
        // With A B C shown and D E hidden, taking B away gives A C, then B D E: it becomes the
        // first hidden column and the others keep their order.
        std::rotate(column, column + 1, columns.begin() + distance(shown));
        --shown;
    } else {
        // With A B C shown and D E hidden, adding E gives A B C E, then D: it becomes the last
        // shown column.
        std::rotate(columns.begin() + distance(shown), column, column + 1);
        ++shown;
        // After the increment, `shown` is also the row of the added column, counted from 1.
        WMSelectRow(record, list, distance(shown));  // where its width can be set
    }
}

void ColumnsDialog::widen(int characters)
{
    constexpr int widest = 255;
    const auto place = static_cast<std::size_t>(row()) - 1;
    // Without a selected row the place lies past the end, and the width of 0 leads to the beep.
    // Widths from 1 to 255 are accepted.
    const int width = place < columns.size() ? columns[place].width + characters : 0;
    if (place < fixed || place >= shown || width < 1 || width > widest)
        platform::beep();
    else
        columns[place].width = width;
}

void ColumnsDialog::used(Code, int button)
{
    if (button == wider)
        widen(1);
    else if (button == narrower)
        widen(-1);
    else if (button == names)
        switch_names();
    else if (button == remove_all)
        shown = fixed;
    redraw();
}

}

bool choose_columns(archinfo& archive)
{
    ColumnsDialog dialog(archive);
    if (!dialog.run(columns_window, "Colonne - " + std::string(archive.definition->name)))
        return false;
    // The former columns are handed on, so that `show_columns()` can compare them with the new
    // ones.
    const std::vector<IndexColumn> former = std::exchange(archive.columns, dialog.chosen());
    show_columns(archive, former);
    return true;
}

}
