#pragma once

#include "core/uaextensionobject.h"
#include "core/uavalue.h"

#include <QDialog>

class DialogWidgetArgument;
class DialogWidgetEUInformation;
class DialogWidgetRange;
class QComboBox;
class QLabel;
class QPushButton;

/// Pages through a list of Arguments, Ranges or EUInformations. Behind the last one comes a new
/// entry, which starts as a copy of it.
class DialogExtensionObject final : public QDialog
{
    Q_OBJECT

public:
    /// Opens on the last element. Arguments cannot get data types of the models above the limit.
    explicit DialogExtensionObject(const QList<UaExtensionObject> &objects,
                                   quint16 maxNamespaceIndex = 0xFFFF, QWidget *parent = nullptr,
                                   Qt::WindowFlags flags = {});

    [[nodiscard]] QList<UaExtensionObject> extensionObjects() const { return m_lstObjects; }

private:
    [[nodiscard]] QLayout *createPages();
    [[nodiscard]] QLayout *createButtonRow();
    [[nodiscard]] QPushButton *createButton(const QString &text,
                                            void (DialogExtensionObject::*slot)());

    void goTo(qsizetype position);
    void showElement(const UaExtensionObject &object);
    [[nodiscard]] UaExtensionObject::ContentType shownKind() const;
    [[nodiscard]] UaValue pageValue() const;
    /// Stores a valid page that is new or was edited. False for an Argument that is not valid.
    bool checkDialog();

    void sltIndexChanged(int index);
    void sltLast();
    void sltNext();
    void sltOk();

    QList<UaExtensionObject> m_lstObjects;
    /// The length of the list stands for the new entry.
    qsizetype m_iPosition = 0;
    /// What the page made of the element.
    UaValue m_shown;
    QPushButton *m_pPrevious;
    QComboBox *m_pKind;
    DialogWidgetArgument *m_pArgument;
    DialogWidgetRange *m_pRange;
    DialogWidgetEUInformation *m_pUnit;
    QLabel *m_pPosition;
};
