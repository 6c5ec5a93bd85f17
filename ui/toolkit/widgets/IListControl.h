#pragma once

namespace Corvane::Interface {

class Control;

/// Where a list gets its content from. Lengths are points along the scroll axis.
class IListControl {
public:
    virtual ~IListControl() = default;

    virtual int SectionCount() = 0;
    virtual int ItemCount(int section) = 0;
    /// New or used again; null for none. The list asks once for each time that it is in view.
    virtual Control* CreateHeader(int section) = 0;
    virtual Control* CreateItem(int section, int index) = 0;
    /// It is out of view and inactive. True: the list destroys its node. False: it is the source's.
    virtual bool WillHeaderDestroy(Control* ctrl, int section) = 0;
    virtual bool WillItemDestroy(Control* ctrl, int section, int index) = 0;
    /// 0: no header.
    virtual float GetHeaderSpace(int section) = 0;
    virtual float GetItemSpace(int section, int index) = 0;

    virtual void OnItemClick(int section, int index) = 0;
    virtual void OnHeaderClick(int section) = 0;
    /// A tap on neither a header nor a row.
    virtual void OnBesideClick() = 0;
};

}  // namespace Corvane::Interface
