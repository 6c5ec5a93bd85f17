/*
 * Lets a holder cancel pending work without knowing its type.
 */
#pragma once

namespace Corvane {

class ICancelable {
public:
    virtual ~ICancelable() = default;
    virtual bool IsCanceled() const = 0;
    virtual void Cancel() = 0;
};

}  // namespace Corvane
