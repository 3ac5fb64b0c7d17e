// What is still to deliver and to receive: by party, order, day, destination or article.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/SIAA.h"
#include "panels/SIAO.h"
#include "panels/SIAQ.h"
#include "panels/SIOR.h"

namespace norvo {

void list_cli_sitord(const SIOR::Options& wanted);   // customers' orders, by customer
void list_forn_sitord(const SIAQ::Options& wanted);  // those to suppliers, by supplier
void list_cli_sitart(const SIAO::Options& wanted);   // the same two, by article
void list_forn_sitart(const SIAA::Options& wanted);

// The open rows of one party or one article, straight to the viewer.
void situazione_ord_from_form(std::string_view customer);
void situazione_acq_from_form(std::string_view supplier);
void sit_ord_cli_from_form(std::string_view article);
void sit_ord_for_from_form(std::string_view article);

template <class Options, void (*print)(const Options&)> class SituationPanel final : public Panel<Options> {
public:
    Result run(const Options& wanted) override
    {
        print(wanted);
        return 0;
    }

private:
    void rules() override
    {
        if constexpr (std::same_as<Options, SIOR::Options>) {
            const SIOR::Kind kind = this->options.kind;
            this->enable(this->options.page_each,
                kind == SIOR::Kind::articles || kind == SIOR::Kind::rows || kind == SIOR::Kind::destinations);
        }
    }
};

}
