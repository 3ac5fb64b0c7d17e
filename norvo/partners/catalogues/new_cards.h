// What a supplier's file names and the firm lacks: categories, producers, and codes for new articles. The
// settings say what may be made. Each is written with the line that wants it, and goes with it when that is
// refused.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/card_record.h"
#include "records/DBMG.h"
#include "records/DBMI.h"
#include "records/TBCT.h"

#include <map>
#include <optional>
#include <set>
#include <string>

namespace norvo {

// What the articles of a category get.
struct CategoryTerms {
    std::string category;
    std::string markup;
    std::string sales_account;
    std::string purchase_account;
};
CategoryTerms terms_of(const Record<TBCT::Stored>& category);
void put_accounts(const CategoryTerms& of_category, Record<DBMG::Stored>& article);  // but for blank ones

class NewCards {
public:
    explicit NewCards(Writing pass)
        : pass(pass)
    {
    }

    Result load_toklist();  // the categories of the supplier's service, before they are asked for
    // By the service's code of three letters. One that it lacks is made, in the group that the settings name.
    Result find_category(const std::string& service_code, const std::string& name, CategoryTerms& terms);
    // The code of his card begins as the settings say. Answers his internal reference where he has one.
    Result scrivi_produttore(
        const std::string& code, const std::string& name, std::string& card, std::string& reference);
    // The next automatic code, for an article that has its category already.
    Result orvo_upd_default_mgcode_da_qg(Record<DBMG::Stored>& article, std::string_view reference);

    // What the last line made stays, or went with it.
    void settle(bool line_was_taken);
    // A trial takes its cards back: an article that is tried can't name them.
    void leave_out_tried(Record<DBMG::Stored>& article) const;
    void leave_out_tried(Record<DBMI::Stored>& article) const;

private:
    Result scrivi_categorie(const std::string& service_code, const std::string& name, CategoryTerms& terms);

    const Writing pass;
    std::map<std::string, CategoryTerms> categories;
    std::set<std::string> tried;  // codes of cards that a trial has taken back
    std::int32_t last_number = 0;

    // Of the line at hand.
    std::optional<std::pair<std::string, CategoryTerms>> new_category;
    std::string new_producer;
    std::int32_t new_number = 0;
};

}
