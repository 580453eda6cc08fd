/** First names and surnames that go together. */
interface Names {
  /**
   * A name in this list makes isGirl true, so it must not stand among the boys of any group as
   * well.
   */
  girls: string[]
  boys: string[]
  women: string[]
  men: string[]
  surnames: string[]
}

/**
 * The long lists begin and end with a line break. Without the trim, the split would leave an empty
 * name at both ends; with it, a text of two indented lines gives just its words.
 */
const list = (text: string) => text.trim().split(/\s+/)

/**
 * Six of the eight places in names hold this group, so an even draw takes it three times in four.
 * With the sample's pick, a chance of 0.5 leads to place 4 and this group, 0.8 to place 6 and the
 * next one, 0.9 to place 7 and the last.
 */
const most: Names = {
  girls: list(`
    Aarohi Advika Ananya Bhavna Chitra Damini Devika Diya Eesha Falguni Gayatri Hansika Harini Indira Ira Jhanvi Kalpana
    Keerthi Khushi Lavanya Leela Madhuri Maya Mridula Myra Naina Navya Ojaswi Pallavi Prisha Radhika Rhea Roshni Sanjana
    Shreya Simran Sitara Suhana Tanvi Trisha Urvashi Vaidehi Vasudha Vinita Yashika Ahana Bani Chaaya Esha Heena
  `),
  boys: list(`
    Aarav Abhay Aditya Amol Arjun Bhuvan Chetan Daksh Dhruv Eklavya Gagan Gautam Girish Harsh Hemant Ishaan Jai Jayesh
    Kabir Kartik Kunal Lakshya Lokesh Madhav Manish Mihir Naveen Neel Nikhil Ojas Parth Pranav Raghav Rohan Rudra Sahil
    Samar Shaurya Siddharth Tejas Tushar Uday Utkarsh Varun Veer Vivaan Yash Yuvraj Om Ekansh
  `),
  women: list(`
    Anita Archana Bindu Chandni Deepika Geeta Hema Jaya Kamala Kiran Lata Manju Meera Neha Padma Preeti Rekha Ritu
    Sandhya Seema Sharda Shobha Sunita Swati Tara Uma Vandana Vidya
  `),
  men: list(`
    Ajay Alok Ashok Bharat Deepak Ganesh Gopal Hari Jagan Kishore Mahesh Mohan Mukesh Nagesh Prakash Prem Rajiv Ranjit
    Sanjay Satish Sunil Umesh Vijay Vinod Vishal
  `),
  surnames: list(`
    Acharya Ahuja Apte Arora Bajaj Banerjee Basu Bedi Bhandari Bhatt Biswas Chadha Chatterjee Chopra Dalal Desai Dhillon
    Dixit Dubey Dutta Gandhi Ghosh Gill Goswami Grover Hegde Inamdar Jain Jadhav Kamat Kapadia Kapoor Kaul Khanna
    Khurana Kohli Lal Mahajan Mishra Modi Mukherjee Naidu Narang Negi Oberoi Ojha Pandey Parekh Pathak Pawar Prabhu Puri
    Rana Rathore Rawat Sachdev Sahni Saxena Sen Sethi Shah Sharma Shetty Shinde Sinha Sodhi Tandon Thakur Tiwari Trivedi
    Varma Vyas Wadhwa Walia
  `),
}
const some: Names = {
  girls: list('Aaliya Farhana Fiza Gulnaz Mehak Nilofer Qudsia Rubina Sana Wamiqa Yasmin Zara Zoya'),
  boys: list('Amir Danish Ehsan Faisal Farhan Hamza Irfan Junaid Qasim Rehan Sameer Wasim Zubin'),
  women: list('Ayesha Noor Rehana Salma Shabana Zeenat'),
  men: list('Farooq Iqbal Salim Tariq Yusuf Zakir'),
  surnames: list('Ansari Faruqui Hussain Kazi Mirza Siddiqui Shaikh Usmani'),
}
const few: Names = {
  girls: list('Alisha Clara Esther Grace Hannah Joanna Miriam Ruth Tessa'),
  boys: list('Anthony Benjamin Daniel Jonas Kevin Noel Oliver Samuel Thomas'),
  women: list('Agnes Lissy Maria Philomena Rosy'),
  men: list('George Jacob Paul Sebastian Xavier'),
  surnames: list('Abraham Coelho Cherian Lobo Pereira Varghese Zacharia'),
}

/** Frequent names stand here several times, and so are drawn more often. */
export const names = [most, most, most, most, most, most, some, few]

/**
 * Only the girls' lists of the three groups count, and the spelling has to match exactly. “Zara”
 * is found in the second group and gives true; “Anita” stands among the women and gives false, as
 * does a name that is in no list.
 */
export const isGirl = (firstName: string) => [most, some, few].some(({ girls }) => girls.includes(firstName))
