// Firms of any size for the measures, made through the real postings.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/store.h"

#include <functional>
#include <string>

namespace bench {

inline constexpr int invoices_of_large_firm = 100'000;  // over the year 2026
// The few invoices whose number this divides go to `rare_customer`, and no others have `rare_article`.
inline constexpr int rare = 2'500;
inline constexpr const char* rare_customer = "C00002";
inline constexpr const char* rare_article = "MAC";

void need(Result answer, const char* what);

// While one lives, the company of that archive is open as in the program.
class OpenFirm {
public:
    explicit OpenFirm(const std::string& archive);
    ~OpenFirm();
    OpenFirm(const OpenFirm&) = delete;
    OpenFirm& operator=(const OpenFirm&) = delete;

private:
    SRResFile resources;
};

struct FirmSize {
    int articles = 0;
    int customers = 0;
    std::function<bool(int invoice)> has_invoice;  // of the large firm's, from 0
};
void make_firm(const std::string& archive, const FirmSize& size);

int month_of_invoice(int invoice);
// One more of five rows in the open firm, on the year's last day: a commit saves it, another confirms it.
void save_and_confirm_invoice(const FirmSize& size);

}
