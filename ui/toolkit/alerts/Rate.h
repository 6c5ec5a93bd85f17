/*
 * Joins an alert to the IRateDialog callbacks: OK answers by the lit stars, cancel as ignored,
 * both after calling Close.
 */
#pragma once

#include "ui/toolkit/alerts/Alert.h"
#include "ui/toolkit/alerts/AlertServices.h"
#include "ui/toolkit/widgets/StarRow.h"

namespace Corvane::Interface {

/// An alert that asks for stars.
class Rate : public Alert, public IRateDialog {
    ENGINE_CLASS(Rate)
public:
    StarRow::Stars stars;

    void OnCreate() override;
    void OnStart() override;
    void OnBackButtonPressed() override;

private:
    void Refuse();
    void Submit();
};

}  // namespace Corvane::Interface
