/*
 * Runs the attempt() of a subclass on each click of its button and shows the outcome in a coloured
 * line, while the dialog stays open. Texts carry the result throughout: an empty one means
 * success, any other is the reason to show. The static checks keep to this as well, so that a
 * subclass can run them in turn and return the first refusal, as addReference() does.
 */
#include "attemptdialog.h"

#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/checks/dialogcheck.h"
#include "services/models/storingmodel.h"
#include "widgets/fieldstyle.h"

#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

AttemptDialog::AttemptDialog(QWidget *parent)
    : QDialog(parent)
    , m_pResult(new QLabel(tr("Result:"), this))
{
    m_pResult->setObjectName("result"_L1);
    // The line shows names taken from the model. With Qt's default format, a name that looks like
    // markup would be rendered as such.
    m_pResult->setTextFormat(Qt::PlainText);
    m_pResult->setWordWrap(true);
    m_pResult->setMargin(1);
    // A label paints no background by default, so the green or red of printStatus() would not show
    // without this.
    m_pResult->setAutoFillBackground(true);
}

QPushButton *AttemptDialog::setForm(QLayout *form, const QString &buttonText)
{
    auto *button = new QPushButton(buttonText);
    auto *cancel = new QPushButton(tr("Cancel"));
    connect(button, &QPushButton::clicked, this, [this] {
        // attempt() runs only when no field is wrong, so it need not check their syntax again. Of
        // several faults, only the first is shown.
        const QList<QLineEdit *> wrong = FieldStyle::wrongFields(this);
        printStatus(wrong.isEmpty() ? attempt()
                                    : tr("Failed: %1").arg(FieldStyle::faultOf(wrong.first())));
    });
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);

    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(button);
    buttons->addWidget(cancel);
    auto *layout = new QVBoxLayout(this);
    layout->addLayout(form);
    layout->addStretch();
    layout->addWidget(m_pResult);
    layout->addLayout(buttons);
    button->setDefault(true);
    return button;
}

void AttemptDialog::printStatus(const QString &failure)
{
    QPalette palette = m_pResult->palette();
    palette.setColor(QPalette::WindowText, Qt::black);
    palette.setColor(QPalette::Window, failure.isEmpty() ? Qt::green : Qt::red);
    m_pResult->setPalette(palette);
    m_pResult->setText(failure.isEmpty() ? tr("Succeeded") : failure);
    // Only grows the dialog: a short text after a long one leaves the height as it is.
    resize(width(), qMax(height(), heightForWidth(width()))); // a long reason takes more lines
}

QString AttemptDialog::checkUnlocked(const QList<quint16> &models)
{
    const std::optional<quint16> locked = ModelLocking::createInstace()->firstLocked(models);
    return locked ? tr("Failed: The model %1 is locked.").arg(UaNodeId::namespaceUri(*locked))
                  : QString();
}

QString AttemptDialog::checkUsable(const UaNodeId &used, quint16 model)
{
    const ZuVideNode *node = ZuVideNode::findNode(used);
    // For model 2, a node of namespace 3 is refused, while those of 2, 1 and 0 pass.
    if (!node || used.namespaceIndex() <= model)
        return {};
    return tr("Failed: %1 belongs to a higher model than %2.")
        .arg(node->displayName().text(), UaNodeId::namespaceUri(model));
}

QString AttemptDialog::addReference(ZuVideNode *source, const UaNodeId &targetId,
                                    const UaNodeId &referenceType)
{
    ZuVideNode *target = ZuVideNode::findNode(targetId);
    if (!target)
        return tr("Failed: Target node not found.");
    const quint16 model = storingModel(source->nodeId(), targetId);
    // The lock comes first, and each later check runs only if the one before it left the refusal
    // empty.
    QString refusal = checkUnlocked({ model });
    if (refusal.isEmpty())
        refusal = checkUsable(referenceType, model);
    return refusal.isEmpty() ? DialogCheck::checkReference(source, target, referenceType) : refusal;
}

#include "moc_attemptdialog.cpp"
