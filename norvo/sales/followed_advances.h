// What an open document takes off advance invoices: no more than its rows bear. What they can't bear yet
// comes back with more of them, also once the draft is opened again.
#pragma once

#include "norvo/sales/prepayments.h"

#include <array>
#include <functional>
#include <optional>

namespace norvo {

class FollowedAdvances {
public:
    // Another card comes; `copied` is the document that a copy begins as.
    void begin(Document copied = {});

    // After each change, with the summary of the rows. True when the head takes off other amounts now, and
    // has to be totalled again. `as_typed` gives the whole document.
    bool follow(RecordRef<DBDF::Stored> head, const rules::VatSummary& summary,
        const std::function<Document()>& as_typed);

    // No goods of this order are left on the document: its part of the advances goes with them, and what was
    // typed stays. True when it had one.
    bool leave_to(std::int32_t order, const Document& document);

    // The invoice that a credit note takes back; blank when there is none.
    const Document& credited(DocumentHead note) { return credited_by(note).invoice; }

private:
    using Advance = Record<DBDF::Advance::Stored>;
    struct Followed {
        Advance given;     // whole
        Advance deducted;  // as far as the rows bear it
        bool is_typed = false;
    };
    struct Terms {
        rules::DocumentKind kind;
        std::string currency;
        rules::Dec rate;
        bool operator==(const Terms&) const = default;
    };
    struct Credited {
        Credited() = default;
        Credited(Document invoice, std::int32_t note);

        Document invoice;
        std::vector<Document> others;  // that take it back, beside this credit note,
        rules::VatSummary left;        // and the goods that they have left
    };

    Advance whole_of(const Document& typed, const Advance& advance);
    void take(const Document& typed, std::size_t place, const rules::VatSummary& summary);
    void fit(RecordRef<DBDF::Stored> head, const rules::VatSummary& summary);
    const Credited& credited_by(DocumentHead note);

    std::array<Followed, DBDF::advance.size()> advances;
    AdvancesBorne borne {};
    std::optional<Terms> terms;
    Credited copied;
    Credited named;
    std::vector<std::string> names;  // by which it was looked for
};

}
