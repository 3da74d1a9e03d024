import QtQuick
import Tavu.Admin
import Tavu.Ui

// Around a tab that shows a part of the dashboard.
TabFrame {
    required property DashboardSection section

    isKnown: section.isKnown
    isLoading: section.isLoading
    errorText: section.errorText
    onRetry: section.reload()
}
