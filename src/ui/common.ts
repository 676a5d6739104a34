// Nearly every page shows these. In the first file they come sooner than as a dozen small ones after it.
import './sheets/UiSheet.vue'
import './TarvoLogo.vue'
import './UiField.vue'
import './UiNavBar.vue'
import './UiNotice.vue'
