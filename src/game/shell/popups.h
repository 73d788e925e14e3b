#pragma once

#include "rules/flow/shell_service.h"

namespace Kelmar::inline Hoardkeep {

// The general popups, for rules that ask for them.
class Popups final : public IPopups {
public:
    bool back() override;
    Answer inquire(const std::string& messageKey, const std::string& confirmKey, ConfirmationType type,
                   bool watchEnable) override;
    Answer inquireException(const Exception& error, const std::string& confirmKey) override;
    Ref<Future<bool>> inquireSpending(CurrencyType type, const BigInt& amount) override;
    Ref<Future<std::string>> inquireText(int maxLength, const std::string& title, const std::string& description,
                                         bool canCancel) override;
    void showLoading(const std::string& messageKey) override;
    void hideLoading() override;
};

}  // namespace Kelmar::inline Hoardkeep
